/*
 * Loads the provinces with their cities and shares them with the app through one object. `load`
 * calls `fetch`, which hands its result to `take`. A failed request and an empty answer end alike:
 * `hasFailed` is set and the list stays empty, so the next `load` asks again.
 */
import { makeAutoObservable, observableRef } from "mobx";
import {
  getHomeDivisionList,
  type HomeDivisionCity,
  type HomeDivisionProvince,
} from "../../api/divisions";

const DEFAULT_PROVINCE = "330000";

class Divisions {
  provinces: readonly HomeDivisionProvince[] = [];
  hasFailed = false;
  #loading: Promise<void> | undefined;

  constructor() {
    // MobX watches only the reference, so the list has to be replaced, not changed in place.
    makeAutoObservable(this, { provinces: observableRef });
  }

  load(): Promise<void> {
    if (this.provinces.length > 0) return Promise.resolve();
    // Calls made during a request share its promise. Clearing it afterwards makes another try
    // possible.
    this.#loading ??= this.fetch().finally(() => (this.#loading = undefined));
    return this.#loading;
  }

  /**
   * Falls back to the default province and then to the first, so it is undefined only while the
   * list is empty.
   */
  provinceOf(cityAdcode: string): HomeDivisionProvince | undefined {
    const holdsCity = ({ cities }: HomeDivisionProvince) =>
      cities.some(({ adcode }: HomeDivisionCity) => adcode === cityAdcode);
    const { provinces } = this;
    return (
      provinces.find(holdsCity) ??
      provinces.find(({ adcode }) => adcode === DEFAULT_PROVINCE) ??
      provinces[0]
    );
  }

  private async fetch(): Promise<void> {
    this.hasFailed = false;
    try {
      this.take(await getHomeDivisionList());
    } catch {
      this.take([]);
    }
  }

  /**
   * A method of its own, so that the changes after the `await` still run as a MobX action.
   */
  private take(provinces: readonly HomeDivisionProvince[]): void {
    this.provinces = provinces;
    this.hasFailed = provinces.length === 0;
  }
}

export const divisions = new Divisions();
