import type { TimeWindow } from './weekly-windows';

/** One picture of a category, product or option; the settings say which group each screen shows. */
export interface MenuImage {
  groupname?: string;
  /** Stands behind the menu's `imagepath`. */
  filename?: string;
  url?: string;
}

/** Whether the ordering service sells a product or option. */
export interface MenuAvailability {
  always?: boolean;
  now?: boolean;
  /** Sold out. */
  isdisabled?: boolean;
  times?: TimeWindow[];
}
