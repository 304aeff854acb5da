/*
 * Answers requests for posts: feeds by tag, place, author or deed, a single post, its related
 * videos, and the list of tags. Most list routes only choose a subject and a sorting and hand both
 * to feed(), which adds the paging and the visitor, runs the search and turns the posts into
 * records. The tag list without a page number and the related videos go their own way, as they
 * have no numbered pages. Personal lists ask for the caller, while open ones also accept guests.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { askedPosts, pageOf } from "../pageOf";
import { CONTENT_TYPES, OPEN_SCOPES, REVIEW, SCOPE } from "../posts/Post";
import { postRecords } from "../posts/postRecords";
import type { Sorting, Wanted } from "../posts/Posts";
import { relatedPosts } from "../posts/relatedPosts";

/**
 * Translates what clients may ask for into the sortings that the search knows. The text from the
 * request serves only as a key here, so an unknown name finds nothing and never reaches the query.
 */
const SORTINGS = new Map<string, Sorting>([
  ["hot", "hot"],
  ["published_at desc", "newest"],
  ["created_at desc", "newest"],
]);

/** The endless lists hold nothing else, as the long texts of articles would take long to read. */
const VIDEOS = ["VIDEO"] as const;
const REVIEWS = Object.values(REVIEW);

/**
 * What a route decides by itself. The visitor and the content types are left out because
 * wantedIn() adds them, so a route that calls feed() can't forget to say who is looking.
 */
type Subject = Omit<Wanted, "visitorId" | "contentTypes">;

export function postRoutes(app: FastifyInstance, backend: Backend): void {
  const { community, posts, relations, stream } = backend;

  app.post("/api/v1/newPost/tag/post/list", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const tagId = body.optionalInteger("tag_id", { min: -1, max: 1e9 }) ?? -1;
    const subject = {
      scopes: body.someOf("type_list", OPEN_SCOPES),
      // -1 stands for the tag "recommended", which is no filter.
      tagId: tagId > 0 ? tagId : undefined,
    };
    // The page number decides between two kinds of list: without one the client gets the next part
    // of an endless mix, with one a numbered page in a fixed sorting.
    if (body.json("page", 10) === undefined) {
      const { size } = askedPosts(body);
      const wanted = { ...subject, contentTypes: VIDEOS, visitorId: visitor?.id };
      // Guests have no id, so the address of the request stands in as the key under which the
      // stream is asked.
      const mixed = stream.next(visitor?.id ?? request.ip, wanted, size);
      return ok({ items: postRecords(backend, mixed, visitor), size });
    }
    // A missing and an unknown sorting both end up as "hot" instead of being refused.
    const sorting = SORTINGS.get(body.optionalText("order_by", 50) ?? "") ?? "hot";
    return ok(feed(subject, sorting, body, visitor));
  });

  app.post("/api/v1/newPost/division/list", (request) => {
    const body = new Fields(request.body);
    const adcode = body.text("adcode", 6);
    return ok(feed({ adcode }, "newest", body, backend.visitor(request)));
  });

  app.post("/api/v1/newPost/followed/user/list", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const authorId = body.optionalText("be_user_id", 64);
    // An empty be_user_id counts as none, which gives the posts of everybody whom the caller
    // follows.
    const authorIds = authorId ? [authorId] : relations.followedBy(caller.id);
    return ok(feed({ authorIds }, "newest", body, caller));
  });

  app.post("/api/v1/newPost/user/list", (request) => {
    const body = new Fields(request.body);
    // Without is_me this is the page of somebody else, open to guests, and be_user_id is needed.
    // The caller's own list below needs an account, and it alone sets isOwn and filters by review
    // state.
    if (!body.flag("is_me", false)) {
      const authorIds = [body.text("be_user_id", 64)];
      return ok(feed({ authorIds }, "newest", body, backend.visitor(request)));
    }
    const caller = backend.caller(request);
    const own = { isOwn: true, reviews: body.someOf("review_list", REVIEWS) } as const;
    return ok(feed(own, "newest", body, caller));
  });

  app.post("/api/v1/newPost/user/interactions/list", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    // Views aren't offered here, as they have their own route below.
    const deed = body.oneOf("action_type", ["LIKE", "FAVORITE"]);
    return ok(feed({ doneBy: [caller.id, deed] }, "latestDeed", body, caller));
  });

  app.post("/api/v1/newPost/view/list", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    return ok(feed({ doneBy: [caller.id, "VIEW"] }, "latestDeed", body, caller));
  });

  app.post("/api/v1/newPost/info", (request) => {
    const visitor = backend.visitor(request);
    const post = community.findPost(new Fields(request.body).text("post_id", 64), visitor);
    return ok(postRecords(backend, [post], visitor)[0]);
  });

  app.post("/api/v1/newPost/info/list", (request) => {
    const visitor = backend.visitor(request);
    const post = community.findPost(new Fields(request.body).text("post_id", 64), visitor);
    const scopes =
      post.scope === SCOPE.circle ? [SCOPE.circle, SCOPE.both] : [SCOPE.home, SCOPE.both];
    const wanted = { scopes, contentTypes: VIDEOS, visitorId: visitor?.id };
    const related = relatedPosts(posts, post, wanted);
    return ok({ items: postRecords(backend, related, visitor), total: related.length });
  });

  app.post("/api/v1/tag/list", (request) => {
    const offered = posts.tags().filter(({ isOffered }) => isOffered);
    const page = pageOf(offered, new Fields(request.body), 50);
    // Replaces the items alone, so the paging fields from pageOf() go out as they are.
    const items = page.items.map(({ id, name }) => ({ tag_id: id, name, is_show: 1 }));
    return ok({ ...page, items });
  });

  // Runs the search for one numbered page and repeats the paging that was asked for in the reply.
  // The page count is rounded up: a total of 5 at size 2 gives 3 pages, and a total of 0 gives
  // none.
  function feed(subject: Subject, sorting: Sorting, body: Fields, visitor: Account | undefined) {
    const asked = askedPosts(body);
    const found = posts.find(wantedIn(body, subject, visitor), sorting, asked);
    const items = postRecords(backend, found.posts, visitor);
    return { items, ...asked, total: found.total, pages: Math.ceil(found.total / asked.size) };
  }
}

/**
 * Adds to the subject what comes from the request. For a guest visitorId is undefined, and the
 * search then has no reader to consider.
 */
function wantedIn(body: Fields, subject: Subject, visitor: Account | undefined): Wanted {
  const contentTypes = body.someOf("content_type_list", CONTENT_TYPES);
  return { ...subject, contentTypes, visitorId: visitor?.id };
}
