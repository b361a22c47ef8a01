#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/scene/WorldPart.h"
#include "engine/assets/Asset.h"
#include "engine/base/Flags.h"
#include "engine/scene/Component.h"

namespace engine {
class Template;
class World;
}  // namespace engine

// Components for maps that convert objects to entities in the worlds of clients and servers.
namespace battle {

// Converts its object, and all objects below it, to entities, in every world of these kinds that exists when the object
// is loaded, or that asks later.
class ConvertToClientServerEntityExtended final : public WorldPart {
 public:
  ENGINE_TYPE(ConvertToClientServerEntityExtended)

  enum class ConversionTargetType : int32_t { None = 0, Client = 1, Server = 2, ClientAndServer = 3 };
  friend void Describe(engine::TypeBuilder<ConversionTargetType>& t);

  ConversionTargetType ConversionTarget = ConversionTargetType::ClientAndServer;
  bool IgnoreThinClient = true;

 private:
  bool IsFor(const engine::World& world) const override;
  void AddTo(engine::World& world) override;
};
ENGINE_FLAGS(ConvertToClientServerEntityExtended::ConversionTargetType);

// On the entity that lists the templates of replicated entities.
struct GhostSpawner {};

class GhostSpawnerAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(GhostSpawnerAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  std::vector<engine::AssetRef<engine::Template>> _ghostTemplates;
};

// The name by which items refer to the template: a net::NetworkPrototype.
class NetworkTemplateAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(NetworkTemplateAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _id = -1;
};

class PlayerIdAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(PlayerIdAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _value = -1;
};

class DestroyEntityAfterAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DestroyEntityAfterAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  float Duration = 0;  // seconds
};

class UnderPlayerControlTagAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(UnderPlayerControlTagAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
