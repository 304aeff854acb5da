/*
 * Fetches the provinces of the home division list, each with its cities already inside, so one
 * request is enough.
 */
import { readList, type RecordReader } from "../kernel/RecordReader";
import { request } from "./request";

export interface HomeDivisionCity {
  readonly parentAdcode: string;
  readonly adcode: string;
  readonly name: string;
}

export interface HomeDivisionProvince extends HomeDivisionCity {
  readonly level: number;
  readonly cities: readonly HomeDivisionCity[];
}

export async function getHomeDivisionList(): Promise<HomeDivisionProvince[]> {
  return readList(await request("GET", "/api/v2/home/division/list"), readProvince);
}

/**
 * A province's record has a city's fields and two more, so `readCity` serves both levels. Records
 * nested below a city are left out.
 */
function readProvince(record: RecordReader): HomeDivisionProvince {
  return {
    ...readCity(record),
    level: record.integer("level"),
    cities: record.list("children", readCity),
  };
}

function readCity(record: RecordReader): HomeDivisionCity {
  return {
    parentAdcode: record.text("parent_adcode"),
    adcode: record.text("adcode"),
    name: record.text("name"),
  };
}
