#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine

// Markers for developers: a server adds them to its world, and all clients show them.
namespace battle {

enum class NetworkDebugObjectType : int32_t { Sphere = 0, Cube = 1, Cylinder = 2, Disc = 3, Sight = 4, Alert = 5 };

// The markers that a server shows in a tick. Activate the manager, and add the markers anew in each tick.
class NetworkDebugManager {
 public:
  struct DebugObjectData {
    NetworkDebugObjectType ObjectType = NetworkDebugObjectType::Sphere;
    engine::Color Color;
    engine::Vec3 Position;
    engine::Quat Rotation;
    engine::Vec3 Scale = engine::Vec3::One();  // see NetworkDebugObject
  };

  bool IsActive() const { return _isActive; }
  void SetActive(bool active) { _isActive = active; }
  void Add(const DebugObjectData& data) { _debugDataList.push_back(data); }
  void Clear() { _debugDataList.clear(); }
  template <class Visitor>
  void Traverse(Visitor visitor) const {
    for (const DebugObjectData& data : _debugDataList) visitor(data);
  }

 private:
  std::vector<DebugObjectData> _debugDataList;
  bool _isActive = false;
};

// On a marker's entity, in all worlds.
struct NetworkDebugObject {
  int32_t ViewIndex = 0;  // a NetworkDebugObjectType
  engine::Color Color;
  // For Sight: degrees across and up, and metres. For Alert: its phase (0 calm, 1 alert, 2 fight), and the progress to
  // the next phase, 0 to 1.
  engine::Vec3 Scale;
  bool Enabled = false;
};

void RegisterNetworkDebugLayouts(engine::LayoutRegistry& layouts);
// Call it after RegisterNetworkDebugLayouts.
void AddNetworkDebugObjectTemplate(engine::World& world);
engine::Entity FindNetworkDebugObjectTemplate(engine::World& world);

}  // namespace battle
