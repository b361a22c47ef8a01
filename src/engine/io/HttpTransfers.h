#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/io/HttpClient.h"

// Runs all requests of the program on a single thread, with reused connections. Usable on any thread.
namespace engine {

// A running request. It is destroyed at its end, together with its functions. These are called on the thread of the
// transfers and must not block.
struct HttpTransfer {
  HttpRequest request;
  // Called once, unless the transfer is stopped before. Without an error, the response is complete except for its body.
  std::function<void(HttpResponse response, const std::string& error)> done;
  // Gets each piece of the uncompressed body; false cancels the transfer. The function is destroyed before `done` is
  // called, which releases the objects that it holds, such as the file.
  std::function<bool(std::string_view piece)> take;
  Subscription cancelling;
};

void StartTransfer(std::shared_ptr<HttpTransfer> transfer);
void StopTransfer(std::shared_ptr<HttpTransfer> transfer);
// Also ends the thread; the next transfer starts a new one.
void StopAllTransfers();

}  // namespace engine
