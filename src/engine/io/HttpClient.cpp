/*
 * Turns callback-driven HTTP transfers into tasks. Send and Download both go through Transfer,
 * which wires two functions into an HttpTransfer: `take` consumes the body piece by piece, and
 * `finish` makes the result once the transfer has ended without an error. Send collects the body
 * in memory, while Download writes it to a file and compares status, size and hash before it
 * finishes the file.
 */
#include "engine/io/HttpClient.h"

#include <memory>

#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/io/HttpTransfers.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

constexpr size_t kMaxBody = 64 << 20;

bool HasBadHeader(const HttpRequest& request) {
  // The explicit length 3 keeps the NUL in the set; without it the view would end before the NUL.
  constexpr std::string_view kBad("\r\n\0", 3);
  for (const auto& [name, value] : request.headers)
    if (name.find_first_of(kBad) != std::string::npos || value.find_first_of(kBad) != std::string::npos) return true;
  return false;
}

// Starts a transfer that the token can stop. `take` and `finish` run on the transfers' thread.
template <class T, class Take, class Finish>
Task<T> Transfer(HttpRequest request, const CancelToken& token, Take take, Finish finish) {
  TaskSource<T> source;
  if (HasBadHeader(request)) {
    source.Fail(std::make_exception_ptr(HttpError("A header holds a line feed, a carriage return or a NUL")));
    return source.GetTask();
  }
  Task<T> task = source.GetTask();
  auto transfer = std::make_shared<HttpTransfer>();
  transfer->request = std::move(request);
  transfer->take = std::move(take);
  // A transfer that ends without calling `done` cancels the task.
  transfer->done = [source = std::move(source), finish = std::move(finish)](HttpResponse response,
                                                                            const std::string& error) mutable {
    if (error.empty()) {
      source.TrySet(finish(std::move(response)));
    } else {
      source.TryFail(std::make_exception_ptr(HttpError(response.requestUrl + ": " + error)));
    }
  };
  // Started before the token is watched: the loop runs its queue in order, so a stop from the
  // token's callback comes after the start.
  StartTransfer(transfer);
  // The weak pointer keeps this callback from prolonging the life of an ended transfer.
  transfer->cancelling = token.OnCancel([weak = std::weak_ptr(transfer)] {
    if (auto running = weak.lock()) StopTransfer(std::move(running));
  });
  return task;
}

}  // namespace

HttpRequest HttpRequest::PostJson(std::string url, std::string json, HttpHeaders headers) {
  headers.emplace_back("Content-Type", "application/json; charset=utf-8");
  return {"POST", std::move(url), std::move(headers), std::move(json)};
}

const std::string* HttpResponse::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (ToLowerInvariant(key) == ToLowerInvariant(name)) return &value;
  return nullptr;
}

Task<HttpResponse> HttpClient::Send(HttpRequest request, CancelToken token) const {
  auto body = std::make_shared<std::string>();
  return Transfer<HttpResponse>(
      std::move(request), token,
      [body](std::string_view piece) {
        // Counts uncompressed bytes before appending: with 67,108,860 bytes kept, a piece of 4
        // still fits and one of 5 ends the transfer.
        if (body->size() + piece.size() > kMaxBody) return false;
        *body += piece;
        return true;
      },
      [body](HttpResponse response) {
        response.body = std::move(*body);
        return response;
      });
}

namespace {

// The state of a download. The transfers' thread changes it through Take, and the coroutine reads
// it after the transfer has ended, so it needs no lock.
struct Arriving {
  FileWriter file;
  HttpDownload download;
  Sha256 hash;
  uint64_t done = 0;

  bool Take(std::string_view piece) {
    done += piece.size();
    // Stops as soon as more than the expected size arrives, before the surplus reaches the file or
    // the hash.
    if (done > download.size || !file.Write(BytesOf(piece))) return false;
    hash.Add(BytesOf(piece));
    if (download.progress) download.progress(done, download.size);
    return true;
  }
};

}  // namespace

Task<> HttpClient::Download(HttpDownload download, CancelToken token) const {
  std::optional<FileWriter> file = FileWriter::Open(download.file);
  if (!file) throw HttpError("Can't write " + download.file);
  // Copied because `download` moves into `arriving` next, while the errors below still need the
  // URL.
  const std::string url = download.url;
  auto arriving = std::make_shared<Arriving>(Arriving{std::move(*file), std::move(download), {}, 0});
  const Task<int> transfer = Transfer<int>(
      HttpRequest("GET", url), token, [arriving](std::string_view piece) { return arriving->Take(piece); },
      [](const HttpResponse& response) { return response.status; });
  const int status = co_await transfer;
  if (status != 200) throw HttpError(url + ": status " + std::to_string(status));
  // Take already refuses surplus bytes, so the size differs here when the body was too short.
  if (arriving->done != arriving->download.size || arriving->hash.Finish() != arriving->download.sha256)
    throw HttpError(url + ": not the expected file");
  const Task<> finishing = RunLong("finish " + arriving->download.file, [arriving] {
    if (!arriving->file.Finish()) throw HttpError("Can't write " + arriving->download.file);
  });
  co_await finishing;
}

void HttpClient::CancelAll() {
  StopAllTransfers();
}

}  // namespace engine
