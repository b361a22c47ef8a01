#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/io/HttpClient.h"

namespace engine {

// A web server on this machine, for as long as it lives.
class LocalHttpServer {
 public:
  // Called on threads of the server, one for each connection. The request's address is its path. An answer without
  // status is never sent: the server stays silent.
  using Handler = std::function<HttpResponse(const HttpRequest&)>;

  enum class Security { Plain, SelfSigned };

  explicit LocalHttpServer(Handler handler, Security security = Security::Plain);
  ~LocalHttpServer();

  std::string Url(std::string_view path = "/") const;
  // How many were opened so far.
  int Connections() const;

 private:
  class Server;

  std::unique_ptr<Server> _server;
};

}  // namespace engine
