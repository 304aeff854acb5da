/** The names under which campaigns give their id, including misspelt ones. */
export const TARGET_KEYS = ["targetid", "target_id", "targetId", "tagetid", "taget_id", "tagetId"];
