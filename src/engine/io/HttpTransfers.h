#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/io/HttpClient.h"

// All requests of the program travel on one thread, over connections that it keeps. Any thread may call these.
namespace engine {

// One request on its way. It is let go once it has ended, with whatever its functions hold. They are called on the
// thread of the transfers and must not block.
struct HttpTransfer {
  HttpRequest request;
  // Once, unless it is stopped before. Without error the response is complete but for its body.
  std::function<void(HttpResponse response, const std::string& error)> done;
  // A piece of the unpacked body. False breaks the transfer off. It goes before anybody hears of the end: whoever waits
  // may want what it holds, such as the file.
  std::function<bool(std::string_view piece)> take;
  Subscription cancelling;
};

void StartTransfer(std::shared_ptr<HttpTransfer> transfer);
void StopTransfer(std::shared_ptr<HttpTransfer> transfer);
// Also ends the thread; the next transfer begins another.
void StopAllTransfers();

}  // namespace engine
