/**
 * Lists the endpoints that the API test page offers, grouped by category, with sample values for
 * their parameters. Small helpers turn a compact notation into full entries: `category` makes each
 * record key an endpoint key, and `call` parses the parameter titles. `openCall` does the same for
 * endpoints that need no login. The controller picks from the result, the form draws a field for
 * each parameter, and buildCall uses names and types to place and convert the texts.
 */
type Method = "GET" | "POST" | "PUT" | "DELETE";

/**
 * One input of an endpoint, parsed from a title in the notation of Samples.
 */
export interface Parameter {
  /**
   * If the path holds this name in braces, the text goes there; otherwise it goes to the query for
   * GET and to the body for other methods.
   */
  readonly name: string;
  /**
   * "int" and "array" change how a body value is converted. Other types, such as "double" and
   * "boolean", are shown in the form but sent as text.
   */
  readonly type: string;
  /**
   * Adds a star to the label in the form. It doesn't stop a call from being sent.
   */
  readonly isRequired: boolean;
  /** The text that stands in the parameter's field at first. */
  readonly sample: string;
}

/**
 * What the page needs to list an endpoint, draw its form and send the call.
 */
export interface Endpoint {
  /**
   * Unique within its category only: "list" stands under both projects and files.
   */
  readonly key: string;
  readonly method: Method;
  /** Such as "/projects/{project_id}". */
  readonly path: string;
  /**
   * The description shown under the key in the list and as the form's heading.
   */
  readonly label: string;
  /**
   * Decides whether a token is sent along, and shows a lock in the list.
   */
  readonly needsLogin: boolean;
  /**
   * In the order in which the form draws the fields.
   */
  readonly parameters: readonly Parameter[];
}

/**
 * Sample values by parameter, such as "email*" or "skip:int". A "*" marks a required parameter, and ":int"
 * gives its type.
 */
type Samples = Readonly<Record<string, string>>;

/**
 * Spread into the samples of calls on one project. The name must match "{project_id}" in their
 * paths, or the id would go to the body or query instead.
 */
const PROJECT = { "project_id*": "project-uuid" };
const EMAIL = "someone@example.com";
const PICTURE = "https://example.com/picture.jpg";
/**
 * JSON text, as samples are strings. The array type makes buildCall parse it back into a list with
 * one message.
 */
const GREETING = JSON.stringify([{ role: "user", content: "Hello" }]);

/**
 * The first category is the one shown when the page opens. The page finds a category by its label,
 * so labels must differ as well as keys.
 */
export const catalogue = [
  category("auth", "🔐 认证", {
    refresh: call("POST", "/auth/refresh", "刷新访问令牌"),
    logout: call("POST", "/auth/logout", "用户登出"),
    forgot_password: openCall("POST", "/auth/forgot-password", "忘记密码", { "email*": EMAIL }),
    reset_password: openCall("POST", "/auth/reset-password", "重置密码", {
      "token*": "",
      "new_password*": "",
    }),
  }),
  category("projects", "📁 项目", {
    create: call("POST", "/projects/", "创建新项目", {
      "title*": "测试项目",
      description: "项目描述",
      genre: "科幻",
      target_audience: "青少年",
    }),
    list: call("GET", "/projects/", "获取项目列表", {
      "skip:int": "0",
      "limit:int": "10",
      search: "",
      genre: "",
    }),
    getById: call("GET", "/projects/{project_id}", "获取单个项目详情", PROJECT),
    update: call("PUT", "/projects/{project_id}", "更新项目信息", {
      ...PROJECT,
      title: "更新后的项目标题",
      description: "更新后的项目描述",
      genre: "科幻",
      target_audience: "青少年",
    }),
    delete: call("DELETE", "/projects/{project_id}", "删除项目", PROJECT),
    share: call("POST", "/projects/{project_id}/share", "分享项目给其他用户", {
      ...PROJECT,
      "user_email*": EMAIL,
      "permission*": "read",
    }),
    collaborators: call(
      "GET",
      "/projects/{project_id}/collaborators",
      "获取项目协作者列表",
      PROJECT,
    ),
    generateCover: call(
      "POST",
      "/projects/{project_id}/generate-cover",
      "生成项目封面（竖屏9:16）",
      {
        ...PROJECT,
        "prompt*": "一部精彩的短剧封面，电影海报风格，高清，专业摄影",
        "width:int": "1440",
        "height:int": "2560",
        "seed:int": "123",
      },
    ),
  }),
  category("script_generation", "📝 剧本生成", {
    generateOutline: call("POST", "/script-generation/outline", "生成剧本大纲", {
      ...PROJECT,
      "prompt*": "生成一个科幻故事大纲",
      genre: "科幻",
      length: "medium",
    }),
    generateScript: call("POST", "/script-generation/script", "生成剧本内容", {
      ...PROJECT,
      "outline_id*": "outline-uuid",
      "scene_number:int": "1",
      style: "dramatic",
    }),
    generateCharacter: call("POST", "/script-generation/character", "生成角色设定", {
      ...PROJECT,
      "character_name*": "主角",
      character_type: "protagonist",
      background: "角色背景描述",
    }),
    generateDialogue: call("POST", "/script-generation/dialogue", "生成对话内容", {
      ...PROJECT,
      "scene_id*": "scene-uuid",
      "characters*": "角色A,角色B",
      context: "对话场景描述",
    }),
    generateStoryboard: call("POST", "/script-generation/storyboard", "生成分镜头", {
      ...PROJECT,
      "script_id*": "script-uuid",
      scene_description: "场景描述",
    }),
    refineScript: call("PUT", "/script-generation/refine", "优化剧本内容", {
      "script_id*": "script-uuid",
      "feedback*": "修改建议",
      target_aspect: "dialogue",
    }),
  }),
  category("ai", "🤖 AI服务", {
    generate_image: call("POST", "/ai/shot/generate-images", "生成图像", {
      "prompt*": "一个美丽的校园场景，阳光明媚",
      style: "realistic",
      size: "1024x1024",
      model: "doubao",
      quality: "standard",
    }),
    generate_video: call("POST", "/ai/generate-video", "生成视频", {
      "prompt*": "一段校园生活的视频",
      "duration:int": "10",
      quality: "high",
      aspect_ratio: "16:9",
      "fps:int": "24",
    }),
    generate_audio: call("POST", "/ai/generate-audio", "生成语音", {
      "text*": "要转换为语音的文本",
      voice: "alloy",
      model: "tts-1",
      "speed:double": "1.0",
    }),
    chat_completion: call("POST", "/ai/chat/completions", "AI对话补全", {
      "messages:array*": GREETING,
      model: "doubao-lite-4k",
      "max_tokens:int": "150",
      "temperature:double": "0.7",
    }),
    image_analysis: call("POST", "/ai/analyze-image", "图像分析", {
      "image_url*": PICTURE,
      prompt: "描述这张图片",
      detail: "auto",
    }),
    text_embedding: call("POST", "/ai/embeddings", "文本嵌入向量生成", {
      "input*": "要生成嵌入向量的文本",
      model: "doubao-embedding",
    }),
    task_status: call("GET", "/ai/task/{task_id}/status", "获取任务状态", {
      "task_id*": "task-uuid",
    }),
  }),
  category("users", "👤 用户", {
    profile: call("GET", "/users/profile", "获取用户资料"),
    updateProfile: call("PUT", "/users/profile", "更新用户资料", {
      username: "新用户名",
      email: EMAIL,
      avatar_url: PICTURE,
    }),
    preferences: call("GET", "/users/preferences", "获取用户偏好设置"),
    updatePreferences: call("PUT", "/users/preferences", "更新用户偏好设置", {
      language: "zh-CN",
      theme: "light",
      "notifications:boolean": "true",
    }),
  }),
  category("files", "📎 文件", {
    upload: call("POST", "/files/upload", "上传文件", {
      "file:file*": "选择文件",
      folder: "uploads",
    }),
    list: call("GET", "/files", "获取文件列表", { folder: "", type: "", "limit:int": "20" }),
    delete: call("DELETE", "/files/{file_id}", "删除文件", { "file_id*": "file-uuid" }),
    download: call("GET", "/files/{file_id}/download", "下载文件", { "file_id*": "file-uuid" }),
  }),
  category("system", "⚙️ 系统", {
    health: openCall("GET", "/system/health", "系统健康检查"),
    version: openCall("GET", "/system/version", "获取系统版本信息"),
    stats: call("GET", "/system/stats", "获取系统统计信息"),
  }),
];

/**
 * Takes the endpoints as a record, so a key can't be given twice within a category. Their order in
 * the record is the order in the list.
 */
function category(key: string, label: string, calls: Record<string, Omit<Endpoint, "key">>) {
  // The return type on the arrow makes the compiler check the finished entry against Endpoint.
  const endpoints = Object.entries(calls).map(([name, rest]): Endpoint => ({ key: name, ...rest }));
  return { key, label, endpoints };
}

/**
 * Makes an endpoint that needs a login, which is the usual case. Without samples it has no
 * parameters.
 */
function call(method: Method, path: string, label: string, samples: Samples = {}) {
  const parameters = Object.entries(samples).map(([title, sample]): Parameter => {
    // "messages:array*" loses its star and splits into the name "messages" and the type "array".
    // "email*" has no colon, so its type is "string".
    const [name = "", type = "string"] = title.replace("*", "").split(":");
    // Read from the untouched title, as the star is already gone from the name. It must be the
    // last character: "file:file*" counts as required, whereas a star before the colon would not.
    return { name, type, isRequired: title.endsWith("*"), sample };
  });
  return { method, path, label, needsLogin: true, parameters };
}

/**
 * Takes its parameters from `call`, so the two signatures can't drift apart. Missing samples
 * arrive as undefined, which triggers the default there. `needsLogin` has to follow the spread to
 * replace the true that `call` sets.
 */
function openCall(...[method, path, label, samples]: Parameters<typeof call>) {
  return { ...call(method, path, label, samples), needsLogin: false };
}
