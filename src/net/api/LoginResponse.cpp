/*
 * Registers the LoginStatus values with the engine's type system under their names; a value added
 * to the enum needs its own line here to be registered.
 */
#include "net/api/LoginResponse.h"

#include "engine/types/TypeBuilder.h"

namespace net {

void Describe(engine::TypeBuilder<LoginStatus>& t) {
  t.Value("Success", LoginStatus::Success);
  t.Value("ClientOutdated", LoginStatus::ClientOutdated);
  t.Value("ClosedBetaTestEnded", LoginStatus::ClosedBetaTestEnded);
  t.Value("Maintenance", LoginStatus::Maintenance);
  t.Value("SuccessUpdateAvailable", LoginStatus::SuccessUpdateAvailable);
  t.Value("UnknownError", LoginStatus::UnknownError);
  t.Value("ContentUpdateRequired", LoginStatus::ContentUpdateRequired);
}

}  // namespace net
