/*
 * Adds one full-screen pass that draws through the material in Settings, either onto the picture
 * or into a named texture. The material is looked up at each AddPasses call, so a copy made by
 * OwnMaterial takes part from the next call on.
 */
#include "battle/stage/effects/Blit.h"

#include "engine/log/Log.h"
#include "engine/render/OwnMaterial.h"
#include "engine/render/PictureBuilder.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("Blit");

void Describe(engine::TypeBuilder<Blit::Target>& t) {
  t.Value("Color", Blit::Target::Color).Value("Texture", Blit::Target::Texture);
}
void Blit::BlitSettings::Describe(engine::TypeBuilder<BlitSettings>& t) {
  t.Field("BlitMaterial", &BlitSettings::BlitMaterial);
  t.Field("Destination", &BlitSettings::Destination);
  t.Field("TextureId", &BlitSettings::TextureId);
}
void Blit::Describe(engine::TypeBuilder<Blit>& t) {
  t.Base<RenderFeature>();
  t.Field("Settings", &Blit::Settings);
}

engine::Material* Blit::OwnMaterial() {
  return Settings.BlitMaterial ? &engine::OwnMaterial(Settings.BlitMaterial, _ownMaterial) : nullptr;
}

void Blit::AddPasses(engine::PictureBuilder& to) const {
  // No pass is added without a material, and the warning repeats with each call while it is
  // missing.
  if (!Settings.BlitMaterial)
    return kLog.Warn(
        "Missing Blit Material. {0} blit pass will not execute. Check for missing reference in the assigned renderer.",
        GetType().Name());
  engine::PicturePass& pass = to.AddFullScreenPass(Order(), Name(), *Settings.BlitMaterial);
  // For Target::Color the pass keeps its default texture setting, and TextureId has no effect.
  if (Settings.Destination == Target::Texture) pass.texture = Settings.TextureId;
}

}  // namespace battle
