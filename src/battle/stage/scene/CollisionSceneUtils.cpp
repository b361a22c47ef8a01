/*
 * Turns a world's static bodies into bytes and back. Both directions build their file description
 * with MakeFile, so they agree on the types and their layout.
 */
#include "battle/stage/scene/CollisionSceneUtils.h"

#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/WorldFile.h"
#include "engine/physics/BodyFile.h"

namespace battle::CollisionSceneUtils {

static engine::WorldFile MakeFile() {
  engine::WorldFile file;
  engine::AddEntityFileTypes(file);
  engine::AddPhysicsFileTypes(file);
  file.Add<SurfaceMaterial>(
      "SurfaceMaterial",
      [](engine::ByteWriter& w, const SurfaceMaterial& surface) {
        w.I32(surface.Type);
        w.I32(surface.PiercingResistance);
        w.U8(surface.IsTransparent);
      },
      [](engine::ByteReader& r, SurfaceMaterial& surface) {
        // Reads in the order in which the writer above wrote: Type, PiercingResistance,
        // IsTransparent. A change to one side needs the same in the other, and existing files
        // written anew.
        surface.Type = r.I32();
        surface.PiercingResistance = r.I32();
        surface.IsTransparent = r.U8() != 0;
        return true;
      });
  return file;
}

std::vector<uint8_t> SerializeEntities(engine::World& staticBodies) {
  return MakeFile().Save(staticBodies);
}

bool DeserializeEntities(std::span<const uint8_t> bytes, engine::World& world) {
  return MakeFile().Load(bytes, world);
}

}  // namespace battle::CollisionSceneUtils
