#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Encoding.h"
#include "engine/tasks/Cancel.h"
#include "engine/tasks/Task.h"

namespace engine {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string method = "GET";
  std::string url;
  HttpHeaders headers;
  std::string body;

  HttpRequest() = default;
  HttpRequest(std::string method, std::string url, HttpHeaders headers = {}, std::string body = {})
      : method(std::move(method)), url(std::move(url)), headers(std::move(headers)), body(std::move(body)) {}
  // A POST of a JSON text.
  static HttpRequest PostJson(std::string url, std::string json, HttpHeaders headers = {});
};

// What a server answered; can be made without one.
struct HttpResponse {
  int status = 0;
  std::string body;
  std::string requestUrl;
  HttpHeaders headers;

  bool IsSuccess() const { return status >= 200 && status < 300; }
  // "Unauthorized" for 401; the number when it has no name.
  std::string StatusName() const;
  // The name in any case. Null when there is none.
  const std::string* Header(std::string_view name) const;
};

// Thrown to who awaits a request that got no answer: no connection, a bad certificate, a broken or too large answer.
class HttpError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct HttpDownload {
  // Bytes that have arrived, and all there will be.
  using Progress = std::function<void(uint64_t done, uint64_t total)>;

  std::string url;
  std::string file;  // a name in the persistent folder
  uint64_t size = 0;
  Sha256::Digest sha256{};
  Progress progress;  // called for each piece, on a thread of the client

  HttpDownload() {}  // fill a variable: as an aggregate it couldn't stand in an awaited expression, see Task.h
};

// Talks to web servers. Any thread; connections are kept and shared by the whole program. Only http and https;
// certificates are checked and redirects not followed. Answers may come packed with gzip and have at most 64 MB.
class HttpClient {
 public:
  // Any answer of the server is a response, 404 and 500 included. Without one the task fails with HttpError, and the
  // token ends it with TaskCancelled. Header values are sent as they are, except that one with a line feed, a carriage
  // return or a NUL fails the request.
  Task<HttpResponse> Send(HttpRequest request, CancelToken token = {}) const;

  // Fails with HttpError unless the server sends exactly the bytes of that size and hash; the file appears only then.
  Task<> Download(HttpDownload download, CancelToken token = {}) const;

  // The end of the process: whoever awaits an answer gets TaskCancelled.
  static void CancelAll();
};

}  // namespace engine
