/*
 * Loads the bloggers and the suggested people when the tab's page opens, and again for each change
 * of person. Refreshes of the followed feed and a switch to this tab renew both.
 */
import { reaction } from "mobx";
import { followChanges } from "../../../api/follow";
import { session } from "../../../api/Session";
import { Scope } from "../../../kernel/Scope";
import { RecommendedPeople } from "../../../posts/people/RecommendedPeople";
import { HOME_TABS, type WaterfallController } from "../WaterfallController";
import { Bloggers } from "./Bloggers";

export class FollowTabController {
  readonly scope = new Scope();
  readonly bloggers = new Bloggers();
  readonly people = new RecommendedPeople();

  constructor(private readonly feed: WaterfallController) {}

  onOpen(): void {
    const { feed, scope } = this;
    const begin = () => {
      this.people.list.clear();
      void this.people.show();
      void this.bloggers.show();
    };
    begin();
    scope.add(session.onPersonChange(begin));
    // A follow or unfollow reloads the bloggers alone; the suggestions wait for the next `renew`.
    scope.add(followChanges.listen(() => void this.bloggers.refresh()));
    scope.add(feed.followed.refreshes.listen(() => this.renew()));
    // A reaction does not run its effect for the initial value, so opening on this tab does not
    // load twice.
    scope.add(
      reaction(
        () => feed.tab === HOME_TABS.follow,
        (isShown) => isShown && this.renew(),
      ),
    );
  }

  private renew(): void {
    this.people.dropFollowed();
    void this.people.show();
    void this.bloggers.refresh();
  }
}
