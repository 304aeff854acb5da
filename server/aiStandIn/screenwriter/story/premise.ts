/**
 * Picks a hero, a place, a thing and a city out of an idea with word lists and two patterns. For
 * places and things the pattern is tried before the list, since it can catch names that no list
 * holds. A field without a match is undefined, independently of the others. For a single scene,
 * placeIn prefers small spots such as a rooftop and falls back on the place of the whole premise.
 */
export interface Premise {
  readonly hero?: string;
  readonly place?: string;
  readonly thing?: string;
  readonly city?: string;
}

export const HEROES = anyOf(`
  小学生 中学生 外卖骑手 农民工 水管工 导游 校长 法官 护卫 殡葬师 丞相 环卫工人 环卫工 清洁工 退伍军人 军人 军官 村官 骑手 网约车司机 货车司机 修鞋匠 鞋匠 理发师 理发店老板 按摩师 钢琴老师 邮递员 邮差 花艺师 花匠 卖花姑娘 外卖员 快递员 程序员 消防员 飞行员 宇航员 饲养员 图书管理员 售货员 服务员 实习生 大学生 高中生
  转校生 转学生 研究生 留学生 医学生 法医 刑警 民警 警察 女警 侦探 律师 医生 护士 兽医 牙医 老师 教师 教授
  厨师 主厨 面包师 糕点师 咖啡师 调酒师 设计师 建筑师 摄影师 魔术师 化妆师 入殓师 修表匠 木匠 裁缝 画家 作家 编剧
  班主 渔民 导演 演员 歌手 舞者 记者 主播 网红 保安 保洁 保姆 管家 司机 船长 渔夫 农民 工程师 科学家 总裁 秘书 经纪人 白领
  会计 房产中介 单亲妈妈 全职妈妈 退休老人 落魄书生 书生 捕快 仵作 剑客 刺客 镖师 将军 王爷 王妃 公主 太子
  修表师傅 抄书人 采药人 信号维修员 夜班司机 房产经纪 太监 侍卫 士兵 太医 绣娘 厨娘 丫鬟 宫女 掌柜 道士 猎人 画师 琴师 郎中 少年 少女 小职员 销售员 销售 歌女 老兵 机长 空姐 拳击手 棋手 店主 老板娘 老板 外卖小哥 快递小哥 创业者 特工 镇长 村长 千金 赘婿 船员 作曲家 钢琴家 小贩 乞丐 修士 剑修 仙尊 魔尊 狐妖`);

const CITIES = anyOf(`
  北京 上海 广州 深圳 成都 重庆 杭州 南京 苏州 武汉 西安 长沙 厦门 青岛 大连 天津 昆明 大理 丽江 哈尔滨 香港 澳门
  台北 长安 洛阳 扬州 敦煌 桂林 三亚 拉萨 济南 郑州 福州 泉州 沈阳 贵阳 南宁 合肥 宁波 无锡 佛山 珠海 东京 巴黎 纽约 伦敦`);

const THINGS = anyOf(`
  怀表 手表 日记本 日记 录音笔 录音机 录音带 照片 相机 玉佩 戒指 项链 手链 耳环 钥匙 地图 古画 古琴 古籍 宝剑 匕首
  铜镜 镜子 铃铛 怀炉 信封 情书 遗书 彩票 手机 雨伞 红伞 围巾 面具 罗盘 口琴 吉他 小提琴 钢笔 发簪 簪子 棋谱 菜谱 药方 护身符 明信片 芯片 U盘 来信 包裹`);

const KNOWN_PLACES = anyOf(`
  宠物医院 空间站 太空站 火星基地 火星 月球 海底基地 飞船 皇宫 王府 相府 侯府 军营 医院 学校 大学 公司 图书馆 博物馆 美术馆 养老院
  幼儿园 孤儿院 游乐园 动物园 火车站 地铁站 便利店 咖啡馆 咖啡店 书店 花店 面馆 古董店 火锅店 奶茶店 宠物店 照相馆 律所
  律师事务所 剧院 剧场 戏院 戏楼 戏园 电影院 客栈 茶馆 酒馆 当铺 镖局 书院 侦探社 电台 小镇 渔村 山村 孤岛 海岛 庄园 别墅 民宿 农场 码头 灯塔 酒店 餐厅 寺庙 破庙`);

/** Places for a single scene, but hardly for a whole story. */
const SPOTS = anyOf(`
  后台 戏台 舞台 天台 楼顶 屋顶 阳台 海边 河边 江边 湖边 沙滩 山顶 桥上 桥头 公园 广场 街头 街角 路边 巷子 巷口 门口 楼下 楼道 走廊 电梯 停车场 车里 地下室 仓库 机场 车站
  站台 教室 操场 食堂 宿舍 厨房 客厅 卧室 书房 院子 后院 超市 商场 菜市场 夜市 酒吧 KTV 教堂 墓地 墓园 派出所 警局 警察局 法庭 法院 监狱 病房 手术室 办公室 会议室 民政局 森林 悬崖 田里 老家 家里`);

/** Finds "深夜面馆" in "开了一家深夜面馆", and "海边小镇" in "回到海边小镇". */
const SOME_PLACE =
  /(?:在|开|经营|继承|接手|盘下|守着|到|回|进|入|住)了?(?:[一这那]?[家间座个所条])?((?:(?![在开到了去把和与的是有一家间座个所继承回进里上])\p{Script=Han}){1,5}?(?:公司|学校|小学|中学|医院|餐厅|酒吧|小区|小镇|古镇|老街|[钟鼓]楼|工厂|事务所|俱乐部|[店馆铺院坊村岛城寺庙](?![\p{Script=Han}]?[店馆铺院坊镇村岛])))/u;

/** Finds things by their measure word: "一封没有署名的信", "最后一件衣服". */
const SOME_THING =
  /[一那这]([封把本台枚盏幅卷件块盒张])(?!\1)(?:[^，。！？；一]{0,12}的)?(?!事情?(?:[，。！？；、\s]|$))(\p{Script=Han}{1,5})(?=[，。！？；、\s]|$)/u;

export const placeIn = (text: string): string | undefined =>
  SPOTS.exec(text)?.[0] ?? premiseOf(text).place;

export function premiseOf(idea: string): Premise {
  // None of these patterns has the g flag, so exec starts at the beginning each time and keeps no
  // position between calls.
  const find = (words: RegExp) => words.exec(idea)?.[0];
  const place = SOME_PLACE.exec(idea)?.[1] ?? find(KNOWN_PLACES);
  // Rebuilt from the source to keep a leading 女: "女律师" stays whole instead of becoming "律师".
  const [hero] = new RegExp(`女?${HEROES.source}`).exec(idea) ?? [];
  return {
    // Adds the place to the hero, as in "花店老板".
    hero: place && idea.includes(`${place}${hero}`) ? `${place}${hero}` : hero,
    place,
    thing: SOME_THING.exec(idea)?.[2] ?? find(THINGS),
    city: find(CITIES),
  };
}

/**
 * Longer words go first because alternation takes the first branch that fits: "火星基地" has to be
 * tried before "火星".
 */
function anyOf(words: string): RegExp {
  const sorted = words
    .trim()
    .split(/\s+/)
    .toSorted((one, other) => other.length - one.length);
  // Callers put other text in front of the source; without the group, the 女? before HEROES would
  // belong to the first word only. The lookahead keeps "将军府" from being read as a 将军.
  return new RegExp(`(?:${sorted.join("|")})(?![府们])`);
}
