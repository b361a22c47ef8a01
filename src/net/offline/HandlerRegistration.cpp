/*
 * Keeps the handlers in the order of their registration and finds them by the end of a url.
 */
#include "net/offline/HandlerRegistration.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace net {

void HandlerRegistration::Add(std::string url, decltype(Handler::Handle) handle) {
  // Refuses longer urls that end with a registered one too: FindHandler would return the earlier
  // handler.
  if (FindHandler(url)) throw engine::Error("Nonunique url (" + url + ")");
  _handlers.push_back({std::move(url), std::move(handle)});
}

const HandlerRegistration::Handler* HandlerRegistration::FindHandler(std::string_view url) const {
  const auto found = std::ranges::find_if(_handlers, [&](const Handler& each) { return url.ends_with(each.Url); });
  return found == _handlers.end() ? nullptr : &*found;
}

}  // namespace net
