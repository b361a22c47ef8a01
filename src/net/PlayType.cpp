/*
 * Pairs each PlayType value with a text name in the engine's type description.
 */
#include "net/PlayType.h"

#include "engine/types/TypeBuilder.h"

namespace net {

void Describe(engine::TypeBuilder<PlayType>& t) {
  t.Value("ClientAndServer", PlayType::ClientAndServer);
  t.Value("Client", PlayType::Client);
  t.Value("Server", PlayType::Server);
}

}  // namespace net
