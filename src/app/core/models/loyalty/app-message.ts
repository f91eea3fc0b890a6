/** News from the loyalty programme, as its service delivers it with the guest's balance. */
export interface AppMessage {
  message_id: number;
  title?: string | null;
  /** May also hold the small print and the end of the offer: see `withSections`. */
  body?: string | null;
  disclaimer?: string | null;
  hero_content?: { url?: string; alt_text?: string } | null;
  cta?: { type?: string; link?: string }[] | null;
  rank?: number | null;
  deleted_at?: string | null;
  take_down_time?: string | null;
  /** "user_specific" for one that is meant for this guest alone. */
  message_type?: string;
}
