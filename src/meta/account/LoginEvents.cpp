/*
 * Registers four login events with the engine's type system, each with GameEventArgs as its base
 * and no fields of its own.
 */
#include "meta/account/LoginEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

using core::GameEventArgs;

void RequestReloginEventArgs::Describe(engine::TypeBuilder<RequestReloginEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void ConnectExternalLoginProviderClickedEventArgs::Describe(
    engine::TypeBuilder<ConnectExternalLoginProviderClickedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void FirstLinkToExternalLoginProviderOnClientEventArgs::Describe(
    engine::TypeBuilder<FirstLinkToExternalLoginProviderOnClientEventArgs>& t) {
  // Only the base is registered: EntityToken is a plain member that the type description doesn't
  // list.
  t.Base<GameEventArgs>();
}

void ResetAccountClickedEventArgs::Describe(engine::TypeBuilder<ResetAccountClickedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

}  // namespace meta
