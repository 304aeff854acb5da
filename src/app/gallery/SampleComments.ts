/*
 * Serves fixed comments through the CommentRepository interface, without a server. Threads and
 * replies are built once when the module loads; load and loadReplies wrap them as complete pages,
 * and create builds a new comment that it returns but doesn't store. Likes are kept outside, in
 * commentLikes.
 */
import type { Comment } from "../../posts/comments/Comment";
import { type CommentPage, commentLikes } from "../../posts/comments/commentApi";
import type {
  CommentRepository,
  WrittenComment,
} from "../../posts/comments/PostCommentThreadRepository";

const ME = "me";
const MINUTE = 60_000;

/**
 * A comment with only the telling fields required. The author is given as a name and the time as
 * an age in minutes.
 */
interface Sample extends Partial<Omit<Comment, "author">> {
  id: string;
  name: string;
  content: string;
  minutesAgo: number;
}

/**
 * Fills in defaults, then spreads the given fields last so they win: region "上海" replaces "浙江".
 * The name "我" marks the visitor's own comment and gives its author the id ME; other authors use
 * their name as id. Names beginning with "林" get no avatar address.
 */
function comment({ name, minutesAgo, ...given }: Sample): Comment {
  const isMe = name === "我";
  const picture = `${location.origin}/media/art/person-${isMe ? 2 : given.id}.svg?w=96&h=96`;
  const avatarUrl = name.startsWith("林") ? "" : picture;
  return {
    postId: "sample",
    author: { id: isMe ? ME : name, name, avatarUrl, bio: "", isFollowed: false },
    isByPostAuthor: name === "陈屿",
    region: "浙江",
    createdAt: new Date(Date.now() - minutesAgo * MINUTE),
    isDeleted: false,
    likes: 0,
    isLiked: false,
    replyCount: 0,
    replies: [],
    ...given,
  };
}

/**
 * Each replyCount must agree with REPLIES: 3 for thread "1" and 1 for the deleted thread "4". Ages
 * are minutes, so 60 * 7 is seven hours and 60 * 24 * 3 is three days, counted from module load.
 */
const THREADS = [
  comment({
    id: "1",
    name: "苏小满",
    content: "最后一个镜头海面亮起来的时候，起鸡皮疙瘩了 😭",
    minutesAgo: 3,
    likes: 12_408,
    isLiked: true,
    replyCount: 3,
  }),
  comment({
    id: "2",
    name: "我",
    content: "配乐叫什么名字？",
    minutesAgo: 58,
    region: "上海",
    likes: 2,
  }),
  comment({
    id: "3",
    name: "林间有风的日子",
    content:
      "从头到尾看了三遍，说说我的感受。第一遍只顾着看画面，灯塔、渔船、早市，每一帧都想截下来。第二遍才听见旁白，原来那封信是写给二十年后的自己。第三遍我把声音关了，发现人物的手一直在抖，直到她把信投进邮筒。这样的小细节太难得了，现在很少有人愿意花时间去打磨。\n\n如果以后出完整版，我愿意第一个去看。也希望大家多多支持原创，别让认真做东西的人寒心。另外想问问，结尾那扇窗是实景还是后期加的？",
    minutesAgo: 60 * 7,
    region: "云南",
    likes: 386,
  }),
  comment({ id: "4", name: "", content: "", minutesAgo: 900, isDeleted: true, replyCount: 1 }),
  comment({
    id: "5",
    name: "北方以北",
    content: "太好看了吧！！",
    minutesAgo: 60 * 24 * 3,
    region: "",
  }),
];

/**
 * Keyed by the id of the thread; each reply repeats that id as its rootId.
 */
const REPLIES = new Map([
  [
    "1",
    [
      comment({
        id: "11",
        name: "陈屿",
        content: "谢谢你！那天等了四个小时才等到那束光",
        minutesAgo: 2,
        likes: 941,
        rootId: "1",
      }),
      comment({
        id: "12",
        name: "周末去看海",
        content: "四个小时也太拼了",
        minutesAgo: 1,
        rootId: "1",
        addressee: { id: "陈屿", name: "陈屿" },
      }),
      comment({ id: "13", name: "我", content: "求幕后花絮", minutesAgo: 0, rootId: "1" }),
    ],
  ],
  ["4", [comment({ id: "41", name: "阿宁", content: "怎么删了？", minutesAgo: 800, rootId: "4" })]],
]);

/**
 * Everything fits on one page, so the total is the item count and there is never more to load.
 */
const pageOf = (items: readonly Comment[]): CommentPage => ({
  items,
  total: items.length,
  hasMore: false,
});

export class SampleComments implements CommentRepository {
  readonly postId = "sample";
  readonly visitorId = ME;
  readonly isVisitor = (personId: string) => personId === ME;
  /**
   * Starts above the highest sample id, 41, so new ids don't clash with the fixed ones.
   */
  private written = 100;

  constructor(private readonly threads: readonly Comment[] = THREADS) {}

  async load() {
    return pageOf(this.threads);
  }

  /**
   * A thread without replies gives an empty page rather than an error.
   */
  async loadReplies(rootId: string) {
    return pageOf(REPLIES.get(rootId) ?? []);
  }

  async create({ content, answered }: WrittenComment) {
    const id = String(this.written++);
    // Replies stay one level deep: answering "12" gives rootId "1", the same as answering thread
    // "1" itself. Without an answered comment it stays undefined, and the new comment is a thread.
    const rootId = answered && (answered.rootId ?? answered.id);
    // Someone is addressed only when the answered comment is itself a reply by another person.
    // Answering "11" names 陈屿; answering thread "1" or the visitor's own "13" names nobody.
    const addressee = answered?.rootId && answered.author.id !== ME ? answered.author : undefined;
    return comment({ id, name: "我", content, minutesAgo: 0, rootId, addressee });
  }

  /**
   * Resolves without changing the samples, so a later load brings the comment back.
   */
  async delete() {}

  /**
   * Asks for the opposite of the present state, so a second call takes the like back.
   */
  async like({ id }: Comment) {
    commentLikes.ask()([[id, !commentLikes.isOn(id)]]);
  }
}
