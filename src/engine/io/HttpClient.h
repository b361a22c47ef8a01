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
  // Makes a POST request with a JSON text.
  static HttpRequest PostJson(std::string url, std::string json, HttpHeaders headers = {});
};

// The response of a server. Tests can make one without a server.
struct HttpResponse {
  int status = 0;
  std::string body;
  std::string requestUrl;
  HttpHeaders headers;
  double latencyMs = 0;  // from the request to the first byte of the response, without the time to connect

  bool IsSuccess() const { return status >= 200 && status < 300; }
  // "Unauthorized" for 401; the number for a status without a name.
  std::string StatusName() const;
  // The value of a header, whose name isn't case-sensitive. Null when there is none.
  const std::string* Header(std::string_view name) const;
};

// Thrown by requests without a valid response: no connection, a bad certificate, an invalid or too large response.
class HttpError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct HttpDownload {
  // Gets the received bytes and the size of the whole file.
  using Progress = std::function<void(uint64_t done, uint64_t total)>;

  std::string url;
  std::string file;  // a name in the persistent folder
  uint64_t size = 0;
  Sha256::Digest sha256{};
  Progress progress;  // called for each received piece, on a thread of the client
};

// Sends requests to web servers. Usable on any thread; the program shares its connections. Supports http and https,
// checks certificates and doesn't follow redirects. Responses may use gzip and have 64 MB at most.
class HttpClient {
 public:
  // Returns every response of the server, even with status 404 or 500. Without a response the task fails with
  // HttpError; the token ends it with TaskCancelled. A header value with a line feed, a carriage return or a NUL fails
  // the request. So does half a minute of silence, but only for GET: other requests need a token with a time limit.
  Task<HttpResponse> Send(HttpRequest request, CancelToken token = {}) const;

  // Fails with HttpError unless the received bytes have the given size and hash; otherwise no file is written. Also
  // fails when the server falls silent for half a minute.
  Task<> Download(HttpDownload download, CancelToken token = {}) const;

  // For the end of the process: all waiting tasks end with TaskCancelled.
  static void CancelAll();
};

}  // namespace engine
