/** Answers in the guest's loyalty profile: "true" opts into the new scan page, and the switch for paying by code. */
export const upf0 = 'upf0';
export const upf1 = 'upf1';

/** Admin options: the new scan page for everybody, its heading and its description. */
export const toggle_new_scan = 'toggle_new_scan';
export const scan_header_copy = 'scan_header_copy';
export const scan_subheader_copy = 'scan_subheader_copy';

/** Where the browser keeps the form for a new card, and for how long. */
export const parIframeCache = {
  IFRAME_HTML_KEY: 'par_iframe_html',
  IFRAME_TIMESTAMP_KEY: 'par_iframe_timestamp',
  DURATION_SECONDS: 600,
} as const;
