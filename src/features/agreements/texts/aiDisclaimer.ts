/*
 * Holds the text of the notice on AI functions as a flat list of nodes, which AiDisclaimerPage
 * hands to the shared agreement layout. Sections aren't nested: a heading belongs to the nodes
 * after it by position alone, and the argument 2 marks a subheading.
 */
import { environment } from "../../../api/environment";
import { RuleBullet, RuleHeading, type RuleNode, RuleParagraph } from "../../../ui/RuleNodeView";

/**
 * The section numbers are part of the heading strings, so adding or moving a section means
 * renumbering the later ones by hand. The text makes promises about the service, such as points
 * returned for a failed task, and has to change along with it. The support address is filled in
 * once, when the module loads.
 */
export const aiDisclaimer: readonly RuleNode[] = [
  RuleHeading("AI功能使用须知"),
  RuleParagraph("使用澜朵的 AI 功能之前，请认真阅读本须知。开始使用，即表示您已了解并接受。"),
  RuleParagraph("AI 功能面向成年人。未满十八周岁的用户，应当在监护人同意和陪同下使用。"),

  RuleHeading("1. 知识产权"),
  RuleHeading("1.1 素材与生成内容的权利", 2),
  RuleParagraph(
    "您输入的文字、图片和人脸照片，权利仍归您或原权利人所有。请只使用您有权使用的素材。",
  ),
  RuleParagraph(
    "在法律允许的范围内，生成的内容归您使用。相同或相似的描述可能为不同的人生成相似的结果，我们不保证结果独一无二，也不保证它能获得著作权保护。",
  ),
  RuleHeading("1.2 您给予我们的许可", 2),
  RuleParagraph(
    "为了完成生成、保存结果和改进服务，您允许我们免费地处理您的素材和生成的内容。未经您发布，我们不会公开展示它们。",
  ),

  RuleHeading("2. 素材处理说明"),
  RuleParagraph(
    "您选择的素材会上传到服务器，在那里处理和生成。结果保存在您的“我的资产”中，您可以随时删除。",
  ),
  RuleParagraph(
    "人脸照片只用于生成功能，例如让角色在不同画面中保持同一张脸；我们不用它识别身份。如果您把人脸发布到市场，他人可以看到它，并在购买后使用。",
  ),
  RuleParagraph("如果今后提供声音素材的功能，声音也只用于生成。"),

  RuleHeading("3. 用户行为规范"),
  RuleHeading("3.1 隐私与个人信息保护", 2),
  RuleParagraph(
    "使用他人的肖像、声音或个人信息之前，必须得到本人明确同意。请不要上传身份证件、住址等与创作无关的信息。",
  ),
  RuleHeading("3.2 合成内容的标识", 2),
  RuleParagraph(
    "发布由 AI 生成的内容时，请作出“内容由AI生成”的声明，并且不要去除或遮挡已有的标识和水印。",
  ),
  RuleParagraph("不得利用 AI 功能："),
  RuleBullet("制作虚假新闻，或冒充他人；"),
  RuleBullet("制作色情、暴力、欺诈等违法或有害的内容；"),
  RuleBullet("侵犯他人的肖像、名誉、隐私或知识产权。"),

  RuleHeading("4. 功能的局限性和责任声明"),
  RuleHeading("4.1 滥用的风险", 2),
  RuleParagraph(
    "合成的内容可能让人误以为是真实的。滥用会伤害他人，也可能违反法律，由使用者承担相应的责任。",
  ),
  RuleHeading("4.2 不保证完美", 2),
  RuleParagraph(
    "生成的内容可能不准确、不完整，或与您的预期不同；生成也可能排队、变慢或失败。任务失败时，消耗的积分会退回。请在使用和发布之前自行检查结果。",
  ),

  RuleHeading("5. 未成年人保护"),
  RuleParagraph(
    "请不要用未成年人的肖像生成任何不适当的内容。发现此类内容，我们会立即删除并依法报告。监护人可以联系我们，删除未成年人的素材。",
  ),

  RuleHeading("6. 其他"),
  RuleHeading("6.1 与其他协议的关系", 2),
  RuleParagraph(
    "本须知是《用户协议》和《隐私政策》的补充。就 AI 功能而言，不一致之处以本须知为准。",
  ),
  RuleHeading("6.2 观点与反馈", 2),
  RuleParagraph("AI 生成的内容不代表我们的观点。"),
  RuleParagraph(
    `如有意见或投诉，请登录后在“我的”页面点击“客服与反馈”，或发送邮件至 ${environment.supportEmail}。`,
  ),
];
