import { session } from "../../api/Session";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { cart } from "../../saved/CartController";
import { CheckoutPage } from "./CheckoutPage";

/** Leads from the cart's page to the order. Once all is bought, the cart closes too. */
export async function openCheckout(cartPage: PageEntry): Promise<void> {
  if (!session.isAuthenticated) {
    if (!(await session.login())) return;
    // A login begins the app anew, and the account may have had more in its cart.
    void pages.open("/cart");
    return openCheckout(pages.top!);
  }
  await pages.openPage(<CheckoutPage />);
  if (session.isAuthenticated && cart.itemCount === 0) pages.remove(cartPage);
}
