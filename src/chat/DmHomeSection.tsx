import { observer } from "mobx-react-lite";

/** The signed-in person's conversations, as the last part of the messages tab. */
export const DmHomeSection = observer(() => null);
