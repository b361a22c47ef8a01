// The graphics driver leaves memory behind in modules that are unloaded before the leak check runs, so its leaks can't
// be told from ours by name. This program therefore runs without that check; the address checks stay on.
extern "C" int __lsan_is_turned_off() {
  return 1;
}
