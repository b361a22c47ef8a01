/*
 * Turns camera pictures, skies, full-screen effects and canvases into OpenGL ES draw calls.
 * SetPicture or SetScreen comes first and fixes the matrix and size; then each drawing method gets
 * its program from Use, which picks the shader variant and fills in the values of the picture and
 * the material. The methods share the OpenGL state: texture unit 0 is active between draws, and
 * methods that turn off depth writes turn them on again before they return.
 */
#include "engine/backend/gles/GlesPainter.h"

#include <GLES3/gl3.h>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Material.h"
#include "engine/render/VariantSet.h"

namespace engine {

namespace {

// Fog belongs to the picture, not to the material, so DrawItems and WarmUp both pass this keyword
// to Use as an extra.
constexpr std::string_view kFogKeyword = "FOG_LINEAR";

void Set(const GlesProgram& program, const char* name, const Mat4& value) {
  // The four columns must lie together in memory, since OpenGL reads 16 floats from the first. It
  // ignores a location of -1, so a program without this uniform needs no check.
  glUniformMatrix4fv(program.Location(name), 1, GL_FALSE, &value.columns[0].x);
}
void Set(const GlesProgram& program, const char* name, Vec3 value) {
  glUniform3f(program.Location(name), value.x, value.y, value.z);
}
void Set(const GlesProgram& program, const char* name, Vec2 value) {
  glUniform2f(program.Location(name), value.x, value.y);
}

void SetSwitch(GLenum what, bool on) {
  if (on) {
    glEnable(what);
  } else {
    glDisable(what);
  }
}

// The sign of the determinant of the upper 3x3 part tells whether triangles change their winding.
// A scale of (-1, 1, 1) gives -1, so it is mirrored; (-1, -1, 1) gives 1 and is only a rotation.
bool IsMirrored(const Mat4& m) {
  const auto& c = m.columns;
  return c[0].x * (c[1].y * c[2].z - c[1].z * c[2].y) - c[1].x * (c[0].y * c[2].z - c[0].z * c[2].y) +
             c[2].x * (c[0].y * c[1].z - c[0].z * c[1].y) <
         0;
}

void SetMarks(PassMarks marks) {
  const bool isMarking = marks == PassMarks::Set || marks == PassMarks::SetOnly;
  if (isMarking) glClear(GL_STENCIL_BUFFER_BIT);
  SetSwitch(GL_STENCIL_TEST, marks != PassMarks::Ignore);
  // Only pixels without the mark 1 pass. As GL_REPLACE writes this same 1, a marking pass draws
  // each pixel at most once, even where its items overlap.
  glStencilFunc(GL_NOTEQUAL, 1, 0xFF);
  glStencilOp(GL_KEEP, GL_KEEP, isMarking ? GL_REPLACE : GL_KEEP);
  const GLboolean isSeen = marks != PassMarks::SetOnly;
  glColorMask(isSeen, isSeen, isSeen, isSeen);
}

}  // namespace

GlesPainter::GlesPainter(GlesResources& resources)
    : _resources(resources), _shaders(resources.Trash()), _nothing(resources.Trash()) {
  // Clockwise triangles face the viewer.
  glFrontFace(GL_CW);
  // Shaders must output colours already multiplied by alpha: the result is source + (1 - alpha) *
  // target. An alpha of 0 with a colour above 0 therefore adds light.
  glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void GlesPainter::SetPicture(const CameraPicture& picture, const PictureView& view, int width, int height,
                             uint32_t shadowMap) {
  // Only the address is kept, so the picture must live until the last draw that uses it.
  _picture = &picture;
  // Makes the values stored in every program out of date; each one gets new values at its next
  // use.
  ++_pictureNumber;
  _view = view;
  _viewProjection = view.projection * view.view;
  _size = {static_cast<float>(width), static_cast<float>(height)};
  _shadowMap = shadowMap;
}

void GlesPainter::SetScreen(int width, int height) {
  ++_pictureNumber;
  // Without a picture, only the values common to both modes are set. DrawItems and DrawCasters
  // need a picture and can't follow this call.
  _picture = nullptr;
  _size = {static_cast<float>(width), static_cast<float>(height)};
  _viewProjection = {};
  // Maps pixels to the range -1 to 1, from the lower left corner: at a width of 1280, x = 640
  // becomes 640 * 2 / 1280 - 1 = 0. Width and height must be above 0.
  _viewProjection.columns[0].x = 2 / _size.x;
  _viewProjection.columns[1].y = 2 / _size.y;
  _viewProjection.columns[2].z = 0;
  _viewProjection.columns[3] = {-1, -1, 0, 1};
}

// --- Shaders and their values

GlesProgram* GlesPainter::Use(std::string_view shader, const Material* material,
                              std::initializer_list<std::string_view> more) {
  _keywords.assign(more);
  // Callers pass "" for an option that is off, which must not count as a keyword in the search for
  // the variant.
  std::erase(_keywords, "");
  if (material) {
    _keywords.insert(_keywords.end(), material->Keywords().begin(), material->Keywords().end());
    if (material->IsTransparent()) _keywords.emplace_back("TRANSPARENT");
  }
  GlesProgram* program = _shaders.Find(shader, _keywords);
  if (!program) return nullptr;
  // Has to come before the values, because glUniform calls write to the program in use.
  glUseProgram(program->program);
  // A program keeps its uniforms, so the picture's values are set once per picture, however many
  // items use the program.
  if (program->picture != _pictureNumber) SetPictureValues(*program);
  SetMaterialValues(*program, material);
  return program;
}

void GlesPainter::SetPictureValues(GlesProgram& program) {
  program.picture = _pictureNumber;
  Set(program, "uViewProjection", _viewProjection);
  Set(program, "uSize", _size);
  // Wraps the time, because sines of large numbers lose their precision.
  glUniform1f(program.Location("uTime"), static_cast<float>(std::fmod(FrameClock::Get().Time(), 3600)));
  if (!_picture) return;
  const CameraPicture& p = *_picture;
  Set(program, "uEye", _view.position);
  Set(program, "uFogColor", Vec3{p.fogColor.r, p.fogColor.g, p.fogColor.b});
  // A fog from 10 to 60 gives (10, 0.02). The minimum avoids a division by zero when start and end
  // are equal.
  Set(program, "uFog", Vec2{p.fogStart, 1 / std::max(p.fogEnd - p.fogStart, 0.001f)});
  Set(program, "uAmbient", Vec3{p.ambient.r, p.ambient.g, p.ambient.b});
  Set(program, "uShadowMatrix", p.shadowMatrix);
  // Unit 0 is reserved for the shadow map during DrawItems, which binds it once before its loop.
  glUniform1i(program.Location("uShadowMap"), 0);
}

void GlesPainter::SetMaterialValues(const GlesProgram& program, const Material* material) {
  const MaterialProperties& global = GlobalProperties();
  for (const GlesProgram::Property& property : program.properties) {
    // Chosen for each property: the material's value wins over the global one, and the shader's
    // default applies if neither has it.
    const MaterialProperties& from = material && material->Has(property.id) ? material->Properties() : global;
    if (property.unit >= 0) {
      const TextureProperty& texture = from.GetTexture(property.id);
      // The painter's own texture, set for one draw, counts only if the chosen properties hold
      // none.
      const auto own = _textures.find(property.id);
      glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(property.unit));
      glBindTexture(GL_TEXTURE_2D,
                    !texture.texture && own != _textures.end() ? own->second : _resources.Get(texture.texture.Get()));
      glUniform4f(property.scale, texture.scale.x, texture.scale.y, texture.offset.x, texture.offset.y);
      continue;
    }
    const Vec4 value = from.Has(property.id) ? from.GetVector(property.id) : property.byDefault;
    switch (property.components) {
      case 1:
        glUniform1f(property.location, value.x);
        break;
      case 2:
        glUniform2f(property.location, value.x, value.y);
        break;
      case 3:
        glUniform3f(property.location, value.x, value.y, value.z);
        break;
      default:
        glUniform4f(property.location, value.x, value.y, value.z, value.w);
        break;
    }
  }
  // DrawItems binds the shadow map without choosing a unit, so it relies on unit 0.
  glActiveTexture(GL_TEXTURE0);
}

void GlesPainter::SetLights(const DrawItem& item, const GlesProgram& program) {
  // A shader without lights has no such uniform, which saves packing the arrays.
  if (program.Location("uLightCount") < 0) return;
  std::array<Vec4, DrawItem::kMostLights> positions, colors, cones;
  for (size_t i = 0; i < item.lightCount; ++i) {
    const PictureLight& light = _picture->lights[item.lights[i]];
    // The fourth component carries a further value, here the range, so three arrays are enough for
    // a light.
    positions[i] = {light.position.x, light.position.y, light.position.z, light.range};
    colors[i] = {light.color.x, light.color.y, light.color.z, light.indirect};
    cones[i] = {light.direction.x, light.direction.y, light.direction.z, light.coneCos};
  }
  glUniform1i(program.Location("uLightCount"), item.lightCount);
  glUniform4fv(program.Location("uLightPosition"), item.lightCount, &positions[0].x);
  glUniform4fv(program.Location("uLightColor"), item.lightCount, &colors[0].x);
  glUniform4fv(program.Location("uLightCone"), item.lightCount, &cones[0].x);
  // Only light 0 of the picture can cast shadows here, and only if it is the item's first light.
  const bool isShadowed = item.receivesShadows && item.lightCount > 0 && item.lights[0] == 0;
  const float pixel = 1 / static_cast<float>(std::max(_picture->shadowResolution, 1));
  const auto& toMap = _picture->shadowMatrix.columns;
  // The first row of the matrix tells how far one metre moves a point across the map, which is 2
  // units wide. A row of length 0.05 means 40 metres; at a resolution of 2048, a pixel then covers
  // about 0.02 metres.
  const float metresAcross = 2 / std::max(Length(Vec3{toMap[0].x, toMap[1].x, toMap[2].x}), 1e-6f);
  glUniform4f(program.Location("uShadow"), isShadowed ? 1.0f : 0.0f, _picture->shadowDistance, pixel,
              pixel * metresAcross);
}

// --- Drawing

void GlesPainter::Draw(const DrawItem& item, const GlesProgram& program) {
  if (item.boneCount > 0) {
    // Sends three rows per bone and drops the fourth, which is (0, 0, 0, 1) for an affine matrix.
    // Bone 2 fills rows 6 to 8. The item must not have more than Mesh::kMostBones bones, the size
    // of this array.
    std::array<Vec4, Mesh::kMostBones * 3> rows;
    for (uint32_t i = 0; i < item.boneCount; ++i) {
      const auto& c = _picture->bones[item.firstBone + i].columns;
      rows[i * 3] = {c[0].x, c[1].x, c[2].x, c[3].x};
      rows[i * 3 + 1] = {c[0].y, c[1].y, c[2].y, c[3].y};
      rows[i * 3 + 2] = {c[0].z, c[1].z, c[2].z, c[3].z};
    }
    glUniform4fv(program.Location("uBones"), static_cast<GLsizei>(item.boneCount * 3), &rows[0].x);
  } else {
    Set(program, "uModel", item.matrix);
  }
  const GlesGeometry& geometry = item.mesh ? _resources.Get(*item.mesh) : _resources.Triangles();
  glBindVertexArray(geometry.array);
  // A mirrored matrix turns the triangles round, so without this, culling would remove the visible
  // sides. It is set for every item and needs no reset.
  glFrontFace(item.boneCount == 0 && IsMirrored(item.matrix) ? GL_CCW : GL_CW);
  // OpenGL wants the start in bytes, at 4 per index: index 300 starts at byte 1200.
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(item.indexCount), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(size_t{item.firstIndex} * 4));
}

void GlesPainter::DrawItems(const PicturePass& pass) {
  SetSwitch(GL_DEPTH_TEST, !pass.ignoresDepth);
  glDepthFunc(GL_LEQUAL);
  SetMarks(pass.marks);
  glBindTexture(GL_TEXTURE_2D, _shadowMap);
  for (uint32_t place : _picture->Order(pass.items)) {
    const DrawItem& item = _picture->items[place];
    const Material& material = pass.material ? *pass.material : *item.material;
    const GlesProgram* program =
        Use(material.Shader(), &material,
            {_picture->hasFog ? kFogKeyword : "", _shadowMap ? "SHADOWS" : "", item.boneCount > 0 ? "SKINNED" : ""});
    if (!program) continue;
    SetSwitch(GL_BLEND, material.IsTransparent());
    // Transparent items leave the depth as it is, so they don't hide what is drawn behind them
    // later.
    glDepthMask(!material.IsTransparent());
    SetSwitch(GL_CULL_FACE, !material.IsTwoSided());
    SetLights(item, *program);
    Draw(item, *program);
  }
  // The masks for depth and colour also apply to glClear, so a later clear would do nothing if
  // they stayed off.
  glDepthMask(GL_TRUE);
  SetMarks(PassMarks::Ignore);
}

void GlesPainter::DrawCasters() {
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  // Both sides of a triangle cast shadows, so open meshes do too.
  glDisable(GL_CULL_FACE);
  for (uint32_t place : _picture->Order(_picture->casters)) {
    const DrawItem& item = _picture->items[place];
    if (const GlesProgram* program = Use("Caster", nullptr, {item.boneCount > 0 ? "SKINNED" : ""}))
      Draw(item, *program);
  }
}

void GlesPainter::DrawTriangle() {
  // The caller must have a program in use and must choose the depth test itself.
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  glBindVertexArray(_nothing.array);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

void GlesPainter::DrawSky(const Material& material) {
  const GlesProgram* program = Use(material.Shader(), &material, {});
  if (!program) return;
  // Leads from the screen back to the world, so the shader can find the direction behind each
  // pixel.
  Set(*program, "uToWorld", Inverse(_viewProjection));
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDepthMask(GL_FALSE);
  DrawTriangle();
  glDepthMask(GL_TRUE);
}

void GlesPainter::DrawFullScreen(const Material& material, uint32_t mainTexture) {
  static const int32_t kMainTexture = PropertyId("_MainTex");
  SetTexture(kMainTexture, mainTexture);
  const GlesProgram* program = Use(material.Shader(), &material, {});
  // Use has already bound the texture. The entry goes before the check for null, so it can't reach
  // a later material even if the shader is missing.
  _textures.erase(kMainTexture);
  if (!program) return;
  glDisable(GL_DEPTH_TEST);
  DrawTriangle();
}

void GlesPainter::DrawCanvases(const CanvasBatches& canvases, bool isTestedForDepth) {
  static const int32_t kMainTexture = PropertyId("_MainTex");
  if (canvases.draws.empty()) return;
  const GlesGeometry& geometry = _resources.Stream(canvases);
  glEnable(GL_BLEND);
  glDisable(GL_CULL_FACE);
  SetSwitch(GL_DEPTH_TEST, isTestedForDepth);
  // Canvases may be tested against the scene, but never hide each other by depth: their order in
  // the list decides.
  glDepthMask(GL_FALSE);
  for (const CanvasBatches::Draw& draw : canvases.draws) {
    SetTexture(kMainTexture, _resources.Get(draw.texture));
    const GlesProgram* program = Use(draw.Shader(), draw.material, {draw.isMasked ? "MASKED" : ""});
    if (!program) continue;
    // Tells the shader whether the texture's colours already contain alpha, since blending expects
    // that. A draw without a texture gets 0.
    glUniform1f(program->Location("uIsPremultiplied"), draw.texture && draw.texture->IsPremultiplied() ? 1.0f : 0.0f);
    const Vec2 min = draw.mask.Min(), max = draw.mask.Max();
    glUniform4f(program->Location("uMask"), min.x, min.y, max.x, max.y);
    Set(*program, "uMaskSoftness", draw.maskSoftness);
    glBindVertexArray(geometry.array);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(draw.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t{draw.firstIndex} * 4));
  }
  _textures.erase(kMainTexture);
  glDepthMask(GL_TRUE);
}

// Calls Use as the drawing methods would, only to have the programs found before they are needed.
// Set the shadow map first: it decides whether the variants get "SHADOWS".
void GlesPainter::WarmUp(const std::vector<ShaderVariant>& variants) {
  for (const ShaderVariant& variant : variants) {
    const bool isCaster = variant.pass == ShaderPass::ShadowCaster;
    const bool hasFog = std::ranges::count(variant.keywords, kFogKeyword) > 0;
    // Each listed variant is needed twice, for items with and without bones.
    for (std::string_view skinned : {"", "SKINNED"}) {
      Material material(variant.shader);
      for (const std::string& keyword : variant.keywords)
        if (keyword != kFogKeyword) material.SetKeyword(keyword, true);
      if (isCaster) {
        Use("Caster", nullptr, {skinned});
      } else {
        Use(variant.shader, &material, {hasFog ? kFogKeyword : "", _shadowMap ? "SHADOWS" : "", skinned});
      }
    }
  }
}

}  // namespace engine
