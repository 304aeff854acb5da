// Runs in the frame around a foreign page, since errors in there reach nobody outside.
addEventListener("error", () => frameElement.dispatchEvent(new Event("error")), true);
