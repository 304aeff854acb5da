/*
 * Holds the community convention as one constant list of rule nodes, in reading order. A heading
 * opens a section, and the paragraphs after it belong to it until the next heading; nothing but
 * the order ties them together. Headings given a 2 are subsections, as the ten groups of banned
 * conduct are. The module runs no logic of its own besides building the list, which happens once,
 * when it is first imported. The support address is put in at that moment, so a later change of
 * the environment wouldn't reach the text.
 */
import { environment } from "../../../api/environment";
import { RuleHeading, type RuleNode, RuleParagraph } from "../../../ui/RuleNodeView";

/**
 * The numbers are typed into the sentences. The encouraged conduct counts from 1 to 6, then the
 * bans start again at 1 and run on through all ten groups to 38, so a rule inserted in one group
 * shifts the numbers in every later one. The passage on complaints quotes labels of the app, such
 * as “举报”, “拉黑” and “客服与反馈”, and has to change along with them. The effective date near the top is
 * plain text too, and the last paragraph promises that a new version will state its own.
 */
export const communityConvention: readonly RuleNode[] = [
  RuleHeading("澜朵社区自律公约"),
  RuleParagraph("生效日期：2025年12月1日"),

  RuleHeading("总则"),
  RuleParagraph(
    "澜朵希望成为一个让人安心创作、真诚交流的社区。本公约适用于作品、评论、私信、昵称、头像等所有内容和行为，也适用于由 AI 生成的内容。",
  ),
  RuleParagraph("参与社区，即表示您愿意遵守本公约，与大家一起维护良好的环境。"),

  RuleHeading("平台倡导以下行为"),
  RuleParagraph("1. 尊重他人：友善交流，包容不同的观点、文化和生活方式。"),
  RuleParagraph("2. 认真创作：分享自己制作的优质内容，引用他人作品时注明来源。"),
  RuleParagraph("3. 真实分享：如实介绍经历和信息，为由 AI 生成的内容作出声明。"),
  RuleParagraph("4. 规范书写：使用正确、清楚的文字，不故意使用错字或难以理解的符号。"),
  RuleParagraph("5. 注意安全：保护自己和他人的隐私，警惕诈骗和陌生链接。"),
  RuleParagraph("6. 尊重科学：分享知识时依据可靠的资料，不传播没有根据的说法。"),

  RuleHeading("平台禁止及不欢迎以下行为"),
  RuleHeading("一、暴力与犯罪行为", 2),
  RuleParagraph("1. 禁止宣扬恐怖主义、极端主义，或为相关组织和人员宣传。"),
  RuleParagraph("2. 禁止展示、美化或煽动杀害、伤害、虐待他人的行为。"),
  RuleParagraph("3. 禁止教授、组织或协助犯罪，包括诈骗、盗窃和走私。"),
  RuleParagraph("4. 禁止买卖枪支、弹药、爆炸物、毒品等违禁物品，或介绍其制作方法。"),
  RuleParagraph("5. 禁止展示虐待动物，或以血腥画面刺激他人。"),
  RuleHeading("二、时政有害及不实信息", 2),
  RuleParagraph(
    "6. 禁止危害国家安全、荣誉和利益，煽动分裂国家或破坏民族团结，以及歪曲历史、侮辱英雄烈士。",
  ),
  RuleParagraph("7. 禁止编造或传播有关时政、灾情、疫情和社会治安的虚假信息。"),
  RuleHeading("三、侵犯人身权益", 2),
  RuleParagraph("8. 禁止侮辱、诽谤、威胁或骚扰他人。"),
  RuleParagraph("9. 禁止组织或参与网络暴力，煽动他人围攻。"),
  RuleParagraph("10. 禁止因民族、性别、年龄、地域、疾病或残障等歧视他人。"),
  RuleParagraph("11. 禁止公开他人的姓名、住址、电话、证件、行程等个人信息。"),
  RuleParagraph("12. 禁止未经同意使用他人的肖像或声音，包括制作换脸和仿声内容。"),
  RuleParagraph("13. 禁止冒充他人，或用虚构的内容损害他人的名誉。"),
  RuleHeading("四、违法与不良内容", 2),
  RuleParagraph("14. 禁止发布色情内容，或招揽色情交易。"),
  RuleParagraph("15. 禁止制作或传播未经同意的私密影像，包括由 AI 生成的影像。"),
  RuleParagraph("16. 禁止组织、宣传或参与赌博。"),
  RuleParagraph("17. 禁止宣传邪教和封建迷信，或借此骗取财物。"),
  RuleParagraph("18. 禁止鼓励自杀、自残，或展示相关方法。"),
  RuleParagraph("19. 不欢迎恶意炫富、低俗挑逗，以及其他令人明显不适的内容。"),
  RuleHeading("五、不实信息", 2),
  RuleParagraph(
    "20. 禁止编造、歪曲事实，或把演绎和由 AI 生成的内容当作真实事件发布。涉及健康、法律和财产的信息，应当注明可靠来源。",
  ),
  RuleHeading("六、违反公序良俗", 2),
  RuleParagraph("21. 禁止宣扬背信弃义、欺凌弱者等违背社会公德的行为。"),
  RuleParagraph("22. 禁止嘲笑他人的苦难，或借灾难和事故博取关注。"),
  RuleParagraph("23. 不欢迎鼓励浪费、破坏公物和环境，或模仿危险行为的内容。"),
  RuleHeading("七、违反知识产权保护", 2),
  RuleParagraph(
    "24. 禁止未经许可搬运、改编、出售他人的作品，或使用他人的商标和素材。购买的剧本和人脸，只能在许可范围内使用。",
  ),
  RuleHeading("八、侵害未成年人权益", 2),
  RuleParagraph("25. 禁止制作、传播任何涉及未成年人的色情内容，包括虚构和由 AI 生成的内容。"),
  RuleParagraph("26. 禁止引诱、骚扰未成年人，或索取其私密照片。"),
  RuleParagraph("27. 禁止展示、鼓励虐待未成年人或校园欺凌。"),
  RuleParagraph("28. 禁止公开未成年人的姓名、学校、住址等信息。"),
  RuleParagraph("29. 禁止诱导未成年人饮酒、吸烟、赌博或从事危险活动。"),
  RuleParagraph("30. 禁止诱导未成年人付费，或利用未成年人不当牟利。"),
  RuleHeading("九、虚假与不诚信行为", 2),
  RuleParagraph("31. 禁止用虚假的折扣、中奖、兼职或投资信息欺骗他人。"),
  RuleParagraph("32. 禁止买卖点赞、评论和关注，或用程序制造虚假互动。"),
  RuleParagraph("33. 禁止用多个账号或虚假资料骗取积分、奖品和其他奖励。"),
  RuleParagraph("34. 不欢迎重复发布相同内容、恶意引流，以及没有说明的广告。"),
  RuleHeading("十、危害平台秩序与安全", 2),
  RuleParagraph(
    "35. 账号应当由本人使用，不得出租、出售或用于逃避处理。违规时，我们会根据情节提醒、删除内容、限制功能或停用账号。",
  ),
  RuleParagraph(
    "36. 为了保护用户和社区，平台可以审核内容、调查异常行为，并依法保存和提供相关记录。",
  ),
  RuleParagraph("37. 禁止攻击平台、传播恶意程序、窃取数据，或绕过安全和付费限制。"),
  RuleParagraph("38. 欢迎用户通过举报和建议参与社区管理。禁止恶意举报，或报复举报人。"),

  RuleHeading("举报与侵权投诉"),
  RuleParagraph(
    "看到违规作品时，请打开它的分享菜单，点击“举报”并选择理由。被举报的作品会在您的设备上隐藏，随后由平台处理。",
  ),
  RuleParagraph("不想再看到某人的内容时，可以点击“拉黑”。"),
  RuleParagraph(
    `您认为自己的权利受到侵害时，请登录后在“我的”页面点击“客服与反馈”，或发送邮件至 ${environment.supportEmail}。`,
  ),
  RuleParagraph(
    "请说明相关内容的位置和理由，并附上您的联系方式、身份和权利证明。被处理的用户也可以用同样的方式申诉。",
  ),

  RuleHeading("十一、附则"),
  RuleParagraph("本公约依据中华人民共和国法律制定，是《用户协议》的组成部分。"),
  RuleParagraph("我们会根据法律和社区的变化更新本公约。新版本在本页面公布，并写明生效日期。"),
];
