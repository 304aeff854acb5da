/*
 * Creates the server's services around one store and one clock, and finds the account behind a
 * request's login token. The constructor passes services to one another, so those that depend on
 * the same wallet, switchboard or object storage share a single instance and its state. `caller`
 * and `visitor` both rely on `signIn`, which checks the token, the session and the account.
 * `logIn` and `signOutEverywhere` open and end the sessions that it looks up.
 */
import type { FastifyRequest } from "fastify";
import { CheckIns } from "./economy/CheckIns";
import { DailyTasks } from "./economy/DailyTasks";
import { Exchanges } from "./economy/Exchanges";
import { Lottery } from "./economy/Lottery";
import { Memberships } from "./economy/Memberships";
import { Orders } from "./economy/Orders";
import { Wallet } from "./economy/Wallet";
import { EventLog } from "./EventLog";
import { Faults } from "./Faults";
import { Assets } from "./generation/Assets";
import { Footage } from "./generation/Footage";
import { Tasks } from "./generation/Tasks";
import { Workshop } from "./generation/Workshop";
import { Faces } from "./market/Faces";
import { Market } from "./market/Market";
import { Shop } from "./market/Shop";
import { MarketScripts } from "./market/MarketScripts";
import { FacePictures } from "./market/FacePictures";
import { DirectMessages } from "./messages/DirectMessages";
import { News } from "./messages/News";
import { Notices } from "./messages/Notices";
import { Pushes } from "./messages/Pushes";
import { Switchboard } from "./messages/Switchboard";
import { type Account, Accounts } from "./people/Accounts";
import { KeptReplies } from "./KeptReplies";
import { Guesses } from "./people/Guesses";
import { Identities } from "./people/Identities";
import { Relations } from "./people/Relations";
import { type Session, Sessions } from "./people/Sessions";
import { SmsCodes, type SmsListener } from "./people/SmsCodes";
import { Comments } from "./posts/Comments";
import { Community } from "./posts/Community";
import { LikesAndViews } from "./posts/LikesAndViews";
import { Posts } from "./posts/Posts";
import { PostStream } from "./posts/PostStream";
import { Search } from "./posts/Search";
import { Reviews } from "./posts/Reviews";
import { Refusal } from "./Refusal";
import { FIRST_RELEASE, type Release } from "./Release";
import { Projects } from "./scripts/Projects";
import { Screenwriter } from "./aiStandIn/screenwriter/Screenwriter";
import { NarrowCopies } from "./storage/NarrowCopies";
import { ObjectStorage } from "./storage/ObjectStorage";
import { ReferenceUploads } from "./storage/ReferenceUploads";
import { ShownFiles } from "./storage/ShownFiles";
import type { Store } from "./store";

/**
 * The services are set once and stay for the life of the instance. Only `release` and
 * `hasSampleLogins` can be given new values later.
 */
export class Backend {
  readonly faults = new Faults();
  release: Release = FIRST_RELEASE;
  /** Whether the published password opens the sample accounts. */
  hasSampleLogins = true;

  readonly accounts: Accounts;
  /**
   * Gets the clock but no store, unlike the other services of this group.
   */
  readonly guesses: Guesses;
  readonly sessions: Sessions;
  readonly identities: Identities;
  readonly smsCodes: SmsCodes;
  readonly relations: Relations;

  /**
   * Shared by relations, pushes and notices, and used by `signOutEverywhere` to reach an account.
   */
  readonly switchboard: Switchboard;
  readonly pushes: Pushes;
  readonly notices: Notices;
  readonly directMessages: DirectMessages;
  readonly events: EventLog;

  /**
   * Check-ins, daily tasks, exchanges, the lottery, the market and orders all get this one wallet.
   */
  readonly wallet: Wallet;
  readonly checkIns: CheckIns;
  readonly dailyTasks: DailyTasks;
  readonly exchanges: Exchanges;
  readonly lottery: Lottery;
  readonly memberships: Memberships;
  readonly orders: Orders;

  readonly posts: Posts;
  readonly stream: PostStream;
  readonly comments: Comments;
  readonly likesAndViews: LikesAndViews;
  readonly reviews: Reviews;
  readonly community: Community;
  readonly news: News;
  readonly search: Search;

  readonly projects: Projects;
  readonly screenwriter: Screenwriter;
  readonly assets: Assets;
  readonly footage: Footage;
  /**
   * The narrow copies, shown files, reference uploads, face pictures and workshop all work on this
   * one storage.
   */
  readonly storage: ObjectStorage;
  readonly copies: NarrowCopies;
  readonly shownFiles: ShownFiles;
  readonly referenceUploads: ReferenceUploads;
  readonly workshop: Workshop;
  readonly tasks: Tasks;
  readonly market: Market;
  readonly shop: Shop;
  readonly replies: KeptReplies;
  readonly facePictures: FacePictures;
  readonly faces: Faces;
  readonly marketScripts: MarketScripts;

  /**
   * A service must be created after those it receives, as a field read too early is still
   * `undefined`. The market, for example, comes before the orders, and the orders before the
   * memberships and the shop. Without `onSms`, the listener does nothing; without `codesPerHour`,
   * `SmsCodes` gets `undefined`.
   */
  constructor(
    readonly store: Store,
    readonly clock: () => number,
    onSms: SmsListener = () => {},
    /** How long the simulated script assistant and the reviews of new posts take at least. */
    readonly thinkingMs = 2000,
    codesPerHour?: number,
  ) {
    this.replies = new KeptReplies(store, clock);
    this.accounts = new Accounts(store, clock);
    this.guesses = new Guesses(clock);
    this.sessions = new Sessions(store, clock);
    this.identities = new Identities(store, clock);
    this.smsCodes = new SmsCodes(store, clock, onSms, codesPerHour);
    // Has to stand before the relations, pushes and notices, which receive it.
    this.switchboard = new Switchboard(store);
    this.relations = new Relations(store, clock, this.switchboard);

    this.pushes = new Pushes(store, this.accounts, this.switchboard);
    this.notices = new Notices(store, clock, this.relations, this.switchboard, this.pushes);
    this.directMessages = new DirectMessages(store, clock, this.accounts, this.relations);
    this.events = new EventLog(store, clock);

    this.wallet = new Wallet(store, clock);
    this.checkIns = new CheckIns(store, clock, this.wallet);
    this.dailyTasks = new DailyTasks(store, clock, this.wallet);
    this.exchanges = new Exchanges(store, clock, this.wallet);
    this.lottery = new Lottery(store, clock, this.wallet);
    // Created among the economy's services, as the orders below need it and it needs the wallet.
    this.market = new Market(store, clock, this.wallet, this.relations);
    this.orders = new Orders(store, clock, this.wallet, this.market);
    // Gets no store of its own, only the orders and the clock.
    this.memberships = new Memberships(this.orders, clock);
    this.shop = new Shop(this.market, this.orders);

    this.posts = new Posts(store, clock, this.relations);
    this.stream = new PostStream(this.posts);
    this.comments = new Comments(store, clock);
    this.likesAndViews = new LikesAndViews(store, clock);
    // Comes after the notices and pushes, both of which it receives together with the shortest
    // review time.
    this.reviews = new Reviews(store, clock, this.posts, this.notices, this.pushes, thinkingMs);
    this.community = new Community(this.posts, this.comments, this.relations);
    // Built from three other services, without the store or the clock.
    this.news = new News(this.notices, this.posts, this.comments);
    this.search = new Search(this.posts, this.accounts, this.relations);

    this.projects = new Projects(store, clock);
    this.screenwriter = new Screenwriter(store, this.projects);
    this.assets = new Assets(store);
    this.footage = new Footage(store, this.projects);
    this.storage = new ObjectStorage(store, clock);
    this.copies = new NarrowCopies(this.storage);
    this.shownFiles = new ShownFiles(store, this.storage);
    this.referenceUploads = new ReferenceUploads(store, clock, this.storage);
    // Must come before the faces, which take it, and so before the workshop, which takes the
    // faces.
    this.facePictures = new FacePictures(store, this.storage);
    this.faces = new Faces(store, clock, this.market, this.shop, this.facePictures);
    this.workshop = new Workshop(store, this.storage, this.referenceUploads, this.faces);
    // Receives the whole backend, in which `marketScripts` isn't set yet. The constructor of
    // `Tasks` must therefore not read that field; its methods can once this constructor has
    // finished.
    this.tasks = new Tasks(store, clock, this);
    this.marketScripts = new MarketScripts(store, clock, this.market, this.shop);
  }

  /**
   * For requests that need a login: throws a 401 refusal instead of returning `undefined`.
   */
  caller(request: FastifyRequest): Account {
    return this.signIn(request).account;
  }

  /** Gives `undefined` for a guest, but refuses a login that has ended. */
  visitor(request: FastifyRequest): Account | undefined {
    // Only a missing or empty header makes a guest. A header without a proper token goes on to
    // `caller` and is refused there.
    return request.headers.authorization ? this.caller(request) : undefined;
  }

  /**
   * Checks the account before opening a session, so one whose owner has asked for its deletion
   * gets no new login. Returns the string that `sessions.open` gives.
   */
  logIn(account: Account): string {
    refuseDeleted(account, 403);
    return this.sessions.open(account.id);
  }

  /**
   * Ends the sessions before the message goes out, so that a request sent in answer to it already
   * finds them expired.
   */
  signOutEverywhere(accountId: string): void {
    this.sessions.expireAll(accountId);
    this.switchboard.tell(accountId, { type: "ping" });
  }

  /**
   * Throws unless the token has both a session and an account, so callers needn't check either of
   * them.
   */
  signIn(request: FastifyRequest): { session: Session; account: Account } {
    // Accepts the scheme in upper or lower case: `bearer abc123` gives `abc123`. A token with a
    // space inside doesn't match and counts as missing.
    const token = /^Bearer (\S+)$/i.exec(request.headers.authorization ?? "")?.[1];
    if (!token) throw new Refusal(401, "请先登录", "no_authorization");
    const session = this.sessions.withAnyToken(token);
    // The owner is looked up apart from the session, and the check for deletion comes first. An
    // account awaiting deletion thus gets `user_banned` rather than `session_not_found`, even
    // without a session, as long as the token's owner is still known.
    const account = this.accounts.get(this.sessions.ownerOf(token) ?? "");
    // When the app gets this refusal, it signs out.
    if (account) refuseDeleted(account, 401);
    // A missing session and a missing account get the same answer, as both call for a new login.
    if (!session || !account) throw new Refusal(401, "登录已失效，请重新登录", "session_not_found");
    return { session, account };
  }
}

/**
 * The caller picks the status: 403 for a new login, 401 for a request that already carries a
 * token. An account without a `deletionAskedAt` passes.
 */
function refuseDeleted({ deletionAskedAt }: Account, status: number): void {
  if (deletionAskedAt) throw new Refusal(status, "该账号已申请注销", "user_banned");
}
