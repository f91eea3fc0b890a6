// Before zone.js. Handlers set as properties (`onclick = …`) are none of the app's, and patching every one of them is a
// good part of what the zone costs at the start.
(window as unknown as Record<string, boolean>)['__Zone_disable_on_property'] = true;
