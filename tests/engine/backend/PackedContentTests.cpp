#include "engine/audio/AudioClip.h"
#include "engine/files/Files.h"
#include "engine/render/Mesh.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {

// Fails when the format of packed files has changed and the content wasn't imported again.
TEST(PackedContent, AllFilesLoad) {
  const HeadlessApp app;
  const NullRenderer drawing(true);
  const std::pair<std::string_view, const TypeInfo&> kinds[] = {
      {".texture", Texture::StaticType()}, {".mesh", Mesh::StaticType()}, {".sound", AudioClip::StaticType()}};
  int files = 0;
  for (const std::string& address : Catalog::OfFolder(PackagedFolder()).Addresses())
    for (const auto& [ending, type] : kinds) {
      if (!address.ends_with(ending)) continue;
      AnyAssetHandle handle = AssetService::Current().Load(address, type);
      handle.Wait();
      EXPECT_TRUE(handle.IsSucceeded()) << address;
      ++files;
    }
  EXPECT_GT(files, 3);
}

}  // namespace engine
