/*
 * Drives curl's multi interface on one thread. StartTransfer and StopTransfer queue functions from
 * any thread and wake the loop, which runs them, lets curl make progress and hands each ended
 * transfer to Running::Finish. A Running ties one curl handle to its HttpTransfer and gathers
 * status and headers, while body pieces go straight to `take`. Handles are added and removed on
 * the loop's thread, so `_running` needs no lock. The thread starts with the first queued function
 * and ends in StopAllTransfers.
 */
#include "engine/io/HttpTransfers.h"

#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include <curl/curl.h>

#include "engine/base/Text.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("HttpTransfers");

constexpr long kLongestSilence = 30;  // seconds

struct EasyEnd {
  void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
};
struct ListEnd {
  void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};

// A transfer that the library carries out.
class Running {
 public:
  // Curl keeps pointers to this object, its error buffer and the request's body. So a Running must
  // stay at its address, and the shared transfer keeps the body alive.
  explicit Running(std::shared_ptr<HttpTransfer> transfer) : _transfer(std::move(transfer)), _easy(curl_easy_init()) {
    const HttpRequest& request = _transfer->request;
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_ACCEPT_ENCODING, "gzip");
    Set(CURLOPT_ERRORBUFFER, _error);
    Set(CURLOPT_WRITEFUNCTION, &TakeBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    if (request.method == "HEAD") {
      Set(CURLOPT_NOBODY, 1L);
    } else if (request.method != "GET" || !request.body.empty()) {
      // The explicit size allows NUL bytes in the body. CURLOPT_POSTFIELDS switches the request to
      // POST, and CURLOPT_CUSTOMREQUEST then puts the real method, such as PUT, in its place. A
      // GET with a body also comes here and gets no silence limit.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      Set(CURLOPT_POSTFIELDS, request.body.c_str());
      Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
      AddHeader("Expect:");  // don't ask the server first whether the body is welcome
    } else {
      Set(CURLOPT_CONNECTTIMEOUT, kLongestSilence);
      Set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes per second
      Set(CURLOPT_LOW_SPEED_TIME, kLongestSilence);
    }
    // "Name;" is how the library spells a header with an empty value.
    for (const auto& [name, value] : request.headers) AddHeader(value.empty() ? name + ";" : name + ": " + value);
    Set(CURLOPT_HTTPHEADER, _headers.get());
  }

  CURL* Easy() const { return _easy.get(); }
  const std::shared_ptr<HttpTransfer>& Transfer() const { return _transfer; }

  void Finish(CURLcode code) {
    long status = 0;
    curl_easy_getinfo(Easy(), CURLINFO_RESPONSE_CODE, &status);
    _response.status = static_cast<int>(status);
    // Set for failures too, as the error text in HttpClient.cpp begins with it.
    _response.requestUrl = _transfer->request.url;
    curl_off_t sent = 0;  // microseconds since the beginning of the transfer
    curl_off_t answered = 0;
    curl_easy_getinfo(Easy(), CURLINFO_PRETRANSFER_TIME_T, &sent);
    curl_easy_getinfo(Easy(), CURLINFO_STARTTRANSFER_TIME_T, &answered);
    // With `sent` at 40,000 and `answered` at 125,500 this gives 85.5 ms.
    _response.latencyMs = static_cast<double>(answered - sent) / 1000;
    std::string error;
    if (code != CURLE_OK) error = *_error ? _error : curl_easy_strerror(code);
    if (code == CURLE_WRITE_ERROR) error = "The answer is too large or can't be kept";  // `take` answered false
    _transfer->take = nullptr;
    _transfer->done(std::move(_response), error);
  }

 private:
  template <class Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(Easy(), option, value);
  }
  void AddHeader(const std::string& line) {
    curl_slist* longer = curl_slist_append(_headers.get(), line.c_str());
    (void)_headers.release();  // the longer list contains the old one
    _headers.reset(longer);
  }

  // Curl passes 1 as the second argument, so the third is the byte count.
  static size_t TakeBody(char* data, size_t, size_t size, void* self) {
    return static_cast<Running*>(self)->_transfer->take({data, size}) ? size : CURL_WRITEFUNC_ERROR;
  }
  static size_t TakeHeader(char* data, size_t, size_t size, void* self) {
    HttpHeaders& headers = static_cast<Running*>(self)->_response.headers;
    const std::string_view line(data, size);
    // The first colon splits the line, so a value may contain others. The blank line that ends the
    // headers has no colon and is skipped.
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
      headers.clear();  // the headers so far belong to an interim answer
    } else if (colon != std::string_view::npos) {
      headers.emplace_back(line.substr(0, colon), TrimBlanks(line.substr(colon + 1)));
    }
    return size;
  }

  std::shared_ptr<HttpTransfer> _transfer;
  HttpResponse _response;
  std::unique_ptr<CURL, EasyEnd> _easy;
  std::unique_ptr<curl_slist, ListEnd> _headers;
  char _error[CURL_ERROR_SIZE] = "";
};

class TransferLoop {
 public:
  static TransferLoop& Get() {
    // Destroying a loop whose thread is still joinable would terminate the process at exit.
    static TransferLoop& loop = *new TransferLoop();  // never destroyed
    return loop;
  }

  void Start(std::shared_ptr<HttpTransfer> transfer) {
    Post([this, transfer = std::move(transfer)] {
      auto running = std::make_unique<Running>(transfer);
      curl_multi_add_handle(_multi, running->Easy());
      _running.emplace(running->Easy(), std::move(running));
    });
  }

  void Stop(std::shared_ptr<HttpTransfer> transfer) {
    Post([this, transfer = std::move(transfer)] {
      // Finds nothing when the transfer has already ended. Otherwise the Running is dropped
      // without a call of `done`. The break is needed because Take invalidates the iterator.
      for (const auto& [easy, running] : _running)
        if (running->Transfer() == transfer) {
          Take(easy);
          break;
        }
    });
  }

  // Holds `_threadMutex` until the thread has ended, so no Post can queue behind the ending
  // function or start a second thread meanwhile. Must not be called on the loop's thread, which
  // can't join itself.
  void StopAll() {
    std::lock_guard lock(_threadMutex);
    if (!_thread.joinable()) return;
    Add([this] {
      while (!_running.empty()) Take(_running.begin()->first);
      _isEnding = true;
    });
    _thread.join();
    _isEnding = false;
  }

 private:
  TransferLoop() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
  }

  void Post(std::function<void()> f) {
    std::lock_guard lock(_threadMutex);
    Add(std::move(f));
    if (!_thread.joinable()) _thread = std::thread([this] { Run(); });
  }
  void Add(std::function<void()> f) {
    std::lock_guard lock(_postedMutex);
    _posted.push_back(std::move(f));
    // Also ends the next poll if the loop isn't waiting yet; else the function could be delayed by
    // up to a second.
    curl_multi_wakeup(_multi);
  }

  void Run() {
    while (!_isEnding) {
      CallPosted();
      int count = 0;
      curl_multi_perform(_multi, &count);
      // Finish gets copies of the handle and the result, since removing the handle invalidates the
      // message.
      while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
        if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
      if (!_isEnding) curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
    }
  }

  void CallPosted() {
    std::vector<std::function<void()>> posted;
    {
      // Swapped out so that the functions run without the lock, in the order in which they were
      // queued.
      std::lock_guard lock(_postedMutex);
      posted.swap(_posted);
    }
    for (const auto& f : posted) f();
  }

  std::unique_ptr<Running> Take(CURL* easy) {
    // Curl wants a handle removed from the multi handle before its cleanup, which the Running's
    // destructor does.
    curl_multi_remove_handle(_multi, easy);
    return std::move(_running.extract(easy).mapped());
  }

  void Finish(CURL* easy, CURLcode code) {
    const std::unique_ptr<Running> running = Take(easy);
    // An exception that left the thread's function would terminate the process.
    try {
      running->Finish(code);
    } catch (const std::exception& e) {
      kLog.Error(e, "An answer could not be delivered (Url={Url})", running->Transfer()->request.url);
    }
  }

  CURLM* _multi;
  std::mutex _threadMutex;
  std::thread _thread;
  std::mutex _postedMutex;
  std::vector<std::function<void()>> _posted;
  // Used only on the loop's thread.
  std::map<CURL*, std::unique_ptr<Running>> _running;
  // Set on the loop's thread and reset after the join, hence not atomic.
  bool _isEnding = false;
};

}  // namespace

void StartTransfer(std::shared_ptr<HttpTransfer> transfer) {
  TransferLoop::Get().Start(std::move(transfer));
}

void StopTransfer(std::shared_ptr<HttpTransfer> transfer) {
  TransferLoop::Get().Stop(std::move(transfer));
}

void StopAllTransfers() {
  TransferLoop::Get().StopAll();
}

}  // namespace engine
