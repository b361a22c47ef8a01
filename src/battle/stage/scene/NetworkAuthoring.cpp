/*
 * Decides in which worlds a map object becomes an entity, and gives such entities their network
 * components. IsFor selects the worlds and AddTo asks the conversion to handle the object there.
 * The Convert methods of the other classes then add components with the authored values unchanged,
 * except for the spawner, which first converts its templates in the same world.
 */
#include "battle/stage/scene/NetworkAuthoring.h"

#include "engine/bridge/Conversion.h"
#include "engine/entity/World.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/DestroyEntityAfter.h"
#include "net/world/GhostCollectionHelper.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Component;

void Describe(engine::TypeBuilder<ConvertToClientServerEntityExtended::ConversionTargetType>& t) {
  using Type = ConvertToClientServerEntityExtended::ConversionTargetType;
  t.Value("None", Type::None);
  t.Value("Client", Type::Client);
  t.Value("Server", Type::Server);
  t.Value("ClientAndServer", Type::ClientAndServer);
}

void ConvertToClientServerEntityExtended::Describe(engine::TypeBuilder<ConvertToClientServerEntityExtended>& t) {
  t.Base<WorldPart>();
  t.Field("ConversionTarget", &ConvertToClientServerEntityExtended::ConversionTarget);
  t.Field("IgnoreThinClient", &ConvertToClientServerEntityExtended::IgnoreThinClient);
}

void ConvertToClientServerEntityExtended::AddTo(engine::World& world) {
  engine::Conversion::Ask(Object(), world);
}

bool ConvertToClientServerEntityExtended::IsFor(const engine::World& world) const {
  // The target is a set of bits: ClientAndServer is 3, which is Client 1 and Server 2 together.
  // None matches no world, which is how HybridCompanionSystem keeps its copies from being
  // converted. IgnoreThinClient has no effect on servers.
  if (world.IsServer()) return HasAny(ConversionTarget, ConversionTargetType::Server);
  // With the defaults, a thin client world is refused although the Client bit is set, and an
  // ordinary client world is accepted.
  const bool isIgnored = IgnoreThinClient && world.Kind() == engine::WorldKind::ThinClient;
  return world.IsClient() && HasAny(ConversionTarget, ConversionTargetType::Client) && !isIgnored;
}

void GhostSpawnerAuthoring::Describe(engine::TypeBuilder<GhostSpawnerAuthoring>& t) {
  t.Base<Component>();
  t.Field("_ghostTemplates", &GhostSpawnerAuthoring::_ghostTemplates);
}

void GhostSpawnerAuthoring::Convert(engine::ConvertContext& context) {
  context.Add<GhostSpawner>();
  engine::DynamicList<net::GhostSpawnerBuffer> templates;
  for (const auto& ghostTemplate : _ghostTemplates)
    if (ghostTemplate) templates.Add({ConvertTemplate(*ghostTemplate, context.World())});
  // Added even when the list is empty, so an entity with GhostSpawner has the buffer too.
  context.Add(std::move(templates));
}

void NetworkTemplateAuthoring::Describe(engine::TypeBuilder<NetworkTemplateAuthoring>& t) {
  t.Base<Component>();
  t.Field("_id", &NetworkTemplateAuthoring::_id);
}
void NetworkTemplateAuthoring::Convert(engine::ConvertContext& context) {
  // An id that wasn't authored goes through as -1.
  context.Add(net::NetworkPrototype{_id});
}

void PlayerIdAuthoring::Describe(engine::TypeBuilder<PlayerIdAuthoring>& t) {
  t.Base<Component>();
  t.Field("_value", &PlayerIdAuthoring::_value);
}
void PlayerIdAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(net::PlayerId{_value});
}

void DestroyEntityAfterAuthoring::Describe(engine::TypeBuilder<DestroyEntityAfterAuthoring>& t) {
  t.Base<Component>();
  t.Field("Duration", &DestroyEntityAfterAuthoring::Duration);
}
void DestroyEntityAfterAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(net::DestroyEntityAfter{Duration});
}

void UnderPlayerControlTagAuthoring::Describe(engine::TypeBuilder<UnderPlayerControlTagAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
}
void UnderPlayerControlTagAuthoring::Convert(engine::ConvertContext& context) {
  context.Add<net::UnderPlayerControlTag>();
}

}  // namespace battle
