// Runs in the frame around a foreign page. Passes the page's load error on to the frame's element, where the
// app listens for it.
addEventListener("error", () => frameElement.dispatchEvent(new Event("error")), true);
