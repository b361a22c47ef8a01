#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/io/HttpClient.h"

namespace engine {

// A web server on this machine, which runs as long as the object exists.
class LocalHttpServer {
 public:
  // Called on threads of the server, one for each connection. The request's address is its path. A response with status
  // 0 isn't sent, to simulate a server that doesn't respond.
  using Handler = std::function<HttpResponse(const HttpRequest&)>;

  enum class Security { Plain, SelfSigned };

  explicit LocalHttpServer(Handler handler, Security security = Security::Plain);
  ~LocalHttpServer();

  std::string Url(std::string_view path = "/") const;
  // The number of connections that were opened so far.
  int Connections() const;

 private:
  class Server;

  std::unique_ptr<Server> _server;
};

}  // namespace engine
