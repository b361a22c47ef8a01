/*
 * Implements a small HTTP/1.1 server on the loopback address, with or without TLS. The constructor
 * of Server binds a socket and starts a thread that accepts clients; each client gets a thread of
 * its own, on which a Connection reads a request, calls the handler and writes the response, over
 * and over. Handlers can therefore run at the same time and have to guard the data they share. The
 * destructor shuts the sockets down to wake the threads, and waits for all of them.
 */
#include "engine/testing/LocalHttpServer.h"

#include <atomic>
#include <thread>
#include <utility>
#include <vector>

#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/io/SocketAddress.h"

namespace engine {

namespace {

// One deleter for the four OpenSSL types: the overload follows from the pointer's type, and
// unique_ptr doesn't call it for null.
struct TlsEnd {
  void operator()(SSL_CTX* context) const { SSL_CTX_free(context); }
  void operator()(SSL* connection) const { SSL_free(connection); }
  void operator()(X509* certificate) const { X509_free(certificate); }
  void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
};
template <class T>
using Tls = std::unique_ptr<T, TlsEnd>;

Tls<SSL_CTX> MakeSelfSigned() {
  Tls<EVP_PKEY> key(EVP_EC_gen("P-256"));
  Tls<X509> certificate(X509_new());
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
  // Valid for an hour from now, as the offsets are in seconds.
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
  X509_set_pubkey(certificate.get(), key.get());
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1, 0);
  // Issuer and subject are the same and the certificate is signed with its own key, so clients
  // that verify it must refuse it unless they were told to accept it.
  X509_set_issuer_name(certificate.get(), name);
  X509_sign(certificate.get(), key.get(), EVP_sha256());
  Tls<SSL_CTX> context(SSL_CTX_new(TLS_server_method()));
  // The context takes its own references to the certificate and the key, so both local owners may
  // release theirs on return.
  SSL_CTX_use_certificate(context.get(), certificate.get());
  SSL_CTX_use_PrivateKey(context.get(), key.get());
  return context;
}

// Serves one client until either side closes the connection.
class Connection {
 public:
  Connection(int socket, SSL_CTX* context) : _socket(socket) {
    if (!context) return;
    _tls.reset(SSL_new(context));
    SSL_set_fd(_tls.get(), socket);
    // After a failed handshake, the shutdown makes the first read in Serve fail, which ends the
    // connection.
    if (SSL_accept(_tls.get()) != 1) ::shutdown(socket, SHUT_RDWR);
  }

  void Serve(const LocalHttpServer::Handler& handler) {
    HttpRequest request;
    while (ReadRequest(request)) {
      const HttpResponse response = handler(request);
      // The connection stays open and the loop waits for another request, so the client sees
      // silence, not a closed connection.
      if (response.status == 0) continue;
      std::string text = "HTTP/1.1 " + std::to_string(response.status) + " " + response.StatusName() + "\r\n";
      for (const auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
      text += "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n" + response.body;
      if (!Write(text)) break;
    }
  }

 private:
  bool ReadRequest(HttpRequest& request) {
    constexpr std::string_view kLineEnd = "\r\n";
    size_t headEnd = 0;
    while ((headEnd = _buffer.find("\r\n\r\n")) == std::string::npos)
      if (!ReadMore()) return false;
    // The head includes the line end of its last line but not the empty line after it. So takeLine
    // finds a line end each time, and the head is empty after the last header.
    std::string_view head = std::string_view(_buffer).substr(0, headEnd + kLineEnd.size());
    const auto takeLine = [&] {
      const std::string_view line = head.substr(0, head.find(kLineEnd));
      head.remove_prefix(line.size() + kLineEnd.size());
      return line;
    };
    const std::string_view first = takeLine();
    const size_t space = first.find(' ');
    // In "GET /a HTTP/1.1" the spaces are at 3 and 6, so the address has 6 - 3 - 1 = 2 characters:
    // "/a".
    request = HttpRequest(std::string(first.substr(0, space)),
                          std::string(first.substr(space + 1, first.rfind(' ') - space - 1)));
    size_t size = 0;
    while (!head.empty()) {
      const std::string_view line = takeLine();
      const size_t colon = line.find(':');
      request.headers.emplace_back(line.substr(0, colon), TrimBlanks(line.substr(colon + 1)));
      // Without a readable length, the request counts as one without a body.
      if (ToLowerInvariant(request.headers.back().first) == "content-length")
        size = ParseUInt64(request.headers.back().second).value_or(0);
    }
    const size_t bodyAt = headEnd + 2 * kLineEnd.size();
    while (_buffer.size() < bodyAt + size)
      if (!ReadMore()) return false;
    request.body = _buffer.substr(bodyAt, size);
    // Bytes after the body already belong to the next request and stay in the buffer for the next
    // call.
    _buffer.erase(0, bodyAt + size);
    return true;
  }

  // Both a closed connection (0) and an error (negative) return false, which ends Serve.
  bool ReadMore() {
    char piece[4096];
    const ssize_t size = _tls ? SSL_read(_tls.get(), piece, sizeof(piece)) : ::recv(_socket, piece, sizeof(piece), 0);
    if (size > 0) _buffer.append(piece, static_cast<size_t>(size));
    return size > 0;
  }
  // One call may take only a part of the text, so the rest is sent in further rounds. MSG_NOSIGNAL
  // makes send fail when the client has gone, where SIGPIPE would end the process.
  bool Write(std::string_view text) {
    while (!text.empty()) {
      const ssize_t size = _tls ? SSL_write(_tls.get(), text.data(), static_cast<int>(text.size()))
                                : ::send(_socket, text.data(), text.size(), MSG_NOSIGNAL);
      if (size <= 0) return false;
      text.remove_prefix(static_cast<size_t>(size));
    }
    return true;
  }

  const int _socket;
  Tls<SSL> _tls;
  std::string _buffer;
};

}  // namespace

class LocalHttpServer::Server {
 public:
  Server(Handler handler, Security security)
      : _handler(std::move(handler)), _context(security == Security::Plain ? nullptr : MakeSelfSigned()) {
    // Port 0 lets the system choose a free port, which getsockname then reports for Url.
    SocketAddress address(IpEndpoint{IpAddress::Loopback(), 0});
    if (::bind(_socket, address.Get(), address.size) != 0 || ::listen(_socket, 64) != 0)
      throw InvalidOperation("No local server");
    ::getsockname(_socket, address.Get(), &address.size);
    _endpoint = address.Endpoint();
    _accepting = std::thread([this] { Accept(); });
  }

  // The order matters. Once the accepting thread has ended, the lists of sockets and threads no
  // longer change and can be read here. Shutting down the clients' sockets then ends blocked
  // reads, so that the threads can be joined. A handler that doesn't return holds up the
  // destructor.
  ~Server() {
    ::shutdown(_socket, SHUT_RDWR);
    _accepting.join();
    for (int socket : _sockets) ::shutdown(socket, SHUT_RDWR);
    for (std::thread& thread : _serving) thread.join();
    // Closed only now, because the system could give a number closed earlier to another file while
    // a thread still uses it.
    for (int socket : _sockets) ::close(socket);
    ::close(_socket);
  }

  std::string Url() const { return (_context ? "https://" : "http://") + _endpoint.ToString(); }
  int Connections() const { return _connections; }

 private:
  void Accept() {
    for (int socket; (socket = ::accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
      ++_connections;
      _sockets.push_back(socket);
      _serving.emplace_back([this, socket] {
        Connection(socket, _context.get()).Serve(_handler);
        ::shutdown(socket, SHUT_RDWR);
      });
    }
  }

  const Handler _handler;
  const Tls<SSL_CTX> _context;
  const int _socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  IpEndpoint _endpoint;
  std::atomic<int> _connections{0};
  // Used only by the accepting thread, until it has ended.
  std::vector<int> _sockets;
  std::vector<std::thread> _serving;
  std::thread _accepting;
};

LocalHttpServer::LocalHttpServer(Handler handler, Security security)
    : _server(std::make_unique<Server>(std::move(handler), security)) {}

LocalHttpServer::~LocalHttpServer() = default;

std::string LocalHttpServer::Url(std::string_view path) const {
  return _server->Url() + std::string(path);
}

int LocalHttpServer::Connections() const {
  return _server->Connections();
}

}  // namespace engine
