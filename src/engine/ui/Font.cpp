/*
 * Shapes text into glyphs with HarfBuzz and draws their distance pictures with FreeType into an
 * atlas that is filled on demand. OnFieldsSet must succeed first, because it creates the Face that
 * the const methods read and also modify: its shaping buffer, picture cache and atlas. Text goes
 * through For to choose a font, Shape to get glyph indices, and PictureOf to get each glyph's
 * place and pixels. A PictureOf call can replace the atlas, so texture coordinates computed before
 * it hold only while AtlasChanges stays the same.
 */
#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <hb.h>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

constexpr int kPixels = 48;  // pixels of an em in the atlas
constexpr int kSpread = 6;   // pixels over which distances are told, to both sides of an edge; Text.glsl knows it
constexpr int kAtlasWidth = 1024;
constexpr int kMostHeight = 8192;

// One count for the atlases of all fonts: it tells that some atlas was replaced, not which one.
// The first atlas of a font doesn't count, since no coordinates can refer to an earlier one.
uint32_t atlasChanges = 0;

struct HbDeleter {
  void operator()(hb_font_t* font) const { hb_font_destroy(font); }
  void operator()(hb_buffer_t* buffer) const { hb_buffer_destroy(buffer); }
};

}  // namespace

void Font::Describe(TypeBuilder<Font>& t) {
  t.Base<SettingsAsset>();
  t.Field("file", &Font::_file);
  t.Field("fallbacks", &Font::_fallbacks);
}

// One library reads the font for shaping; the other is opened only when a glyph is to be seen.
struct Font::Face {
  explicit Face(const std::vector<uint8_t>& data) : bytes(data) {
    hb_blob_t* blob = hb_blob_create(reinterpret_cast<const char*>(bytes.data()), static_cast<unsigned>(bytes.size()),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    // HarfBuzz objects are counted: the face keeps the blob and the font keeps the face, so each
    // local reference is dropped as soon as the next object has its own.
    hb_face_t* face = hb_face_create(blob, 0);
    hb_blob_destroy(blob);
    // HarfBuzz doesn't fail on bad data but gives an empty face, so the glyph count is the test.
    // The throw waits until the local references are released.
    const bool isFont = hb_face_get_glyph_count(face) > 0;
    font.reset(hb_font_create(face));
    hb_face_destroy(face);
    if (!isFont) throw Argument("the file is no font");
    // Turns font units into parts of the text size: with 1000 units per em, an advance of 600
    // becomes 0.6.
    unit = 1 / static_cast<float>(hb_face_get_upem(face));
  }
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;
  ~Face() {
    // This also frees the face that was opened from the library.
    if (library) FT_Done_FreeType(library);
  }

  void Open() {
    if (FT_Init_FreeType(&library) != 0) throw InvalidOperation("FreeType can't be started");
    // The spread must be set before the first glyph is rendered, or pictures would have FreeType's
    // own margin and scale of distances.
    FT_Int spread = kSpread;
    FT_Property_Set(library, "sdf", "spread", &spread);
    if (FT_New_Memory_Face(library, bytes.data(), static_cast<FT_Long>(bytes.size()), 0, &drawn) != 0 ||
        FT_Set_Pixel_Sizes(drawn, 0, kPixels) != 0)
      throw InvalidOperation("FreeType can't read the font");
  }

  // Finds room for a glyph in the atlas, which grows when it is full. Returns nothing when it can't grow any more.
  std::optional<std::pair<int, int>> Place(int width, int height) {
    // Glyphs stand in rows from left to right, each row as high as its highest glyph. With x at
    // 1000, a glyph 60 wide would end at 1060, past 1024, and starts a new row.
    if (x + width > kAtlasWidth) {
      x = 0;
      y += rowHeight;
      rowHeight = 0;
    }
    if (!atlas || y + height > atlas->Height()) {
      // Heights double from 512 up to 8192. The old pixels are copied to the same position, so the
      // pixel rectangles of earlier pictures stay right. Their fractions don't: y = 256 is 0.5 of
      // a height of 512 but 0.25 of 1024.
      const int taller = atlas ? atlas->Height() * 2 : 512;
      if (taller > kMostHeight) return std::nullopt;
      auto next = std::make_shared<Texture>(kAtlasWidth, taller, TextureFormat::Alpha);
      if (atlas) {
        next->Write(0, 0, kAtlasWidth, atlas->Height(), atlas->Pixels());
        ++atlasChanges;
      }
      atlas = std::move(next);
      shared = AssetRef<Texture>(atlas);
    }
    const std::pair place(x, y);
    x += width;
    rowHeight = std::max(rowHeight, height);
    return place;
  }

  // Both libraries read these bytes in place, so their owner must outlive the Face.
  const std::vector<uint8_t>& bytes;
  std::unique_ptr<hb_font_t, HbDeleter> font;
  std::unique_ptr<hb_buffer_t, HbDeleter> buffer{hb_buffer_create()};
  float unit;  // size of a font unit, as a part of the text size

  FT_Library library = nullptr;
  FT_Face drawn = nullptr;
  // Has an entry for each glyph that was asked for, also for those without a picture.
  std::unordered_map<uint32_t, Picture> pictures;
  std::shared_ptr<Texture> atlas;
  AssetRef<Texture> shared;         // the atlas, as painters take it
  int x = 0, y = 0, rowHeight = 0;  // of the row that is being filled
};

Font::Font() = default;
Font::~Font() = default;

void Font::OnFieldsSet() {
  if (!_file) throw Argument("a font needs a file");
  _face = std::make_unique<Face>(_file->Bytes());
  hb_font_extents_t extents;
  // Without extents, the metrics keep the values they had, at first the defaults of the header.
  if (!hb_font_get_h_extents(_face->font.get(), &extents)) return;
  _ascent = static_cast<float>(extents.ascender) * _face->unit;
  // Descenders are negative in font units. With 1000 units per em, an ascender of 960, a descender
  // of -240 and no gap give 0.96, 0.24 and a line height of 1.2.
  _descent = static_cast<float>(-extents.descender) * _face->unit;
  _lineHeight = _ascent + _descent + static_cast<float>(extents.line_gap) * _face->unit;
}

uint32_t Font::AtlasChanges() {
  return atlasChanges;
}

const AssetRef<Texture>& Font::Atlas() const {
  return _face->shared;
}

const Font& Font::For(char32_t character) const {
  hb_codepoint_t glyph;
  const auto has = [&](const Font& font) {
    return hb_font_get_nominal_glyph(font._face->font.get(), character, &glyph) != 0;
  };
  // Control characters such as line breaks stay with this font, so they don't cause a search. Only
  // the direct fallbacks are asked, not the fallbacks of those.
  if (character < ' ' || has(*this)) return *this;
  for (const AssetRef<Font>& fallback : _fallbacks)
    if (fallback && has(*fallback)) return *fallback;
  return *this;
}

void Font::Shape(std::u32string_view text, std::vector<ShapedGlyph>& glyphs) const {
  static_assert(sizeof(char32_t) == sizeof(uint32_t));
  hb_buffer_t* buffer = _face->buffer.get();
  // The buffer is reused, so two threads must not shape with the same font at once.
  hb_buffer_clear_contents(buffer);
  const int length = static_cast<int>(text.size());
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), length, 0, length);
  // Direction and script are guessed once for the whole text, so a text should have only one of
  // each.
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(_face->font.get(), buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  const float unit = _face->unit;
  // Appends to what the caller already has. After shaping, codepoint is a glyph index, and cluster
  // is an index into the text because each character was one UTF-32 unit. A ligature has the
  // cluster of its first character.
  for (unsigned i = 0; i < count; ++i)
    glyphs.push_back({infos[i].codepoint, infos[i].cluster, static_cast<float>(places[i].x_advance) * unit,
                      Vec2{static_cast<float>(places[i].x_offset), static_cast<float>(places[i].y_offset)} * unit});
}

const Font::Picture& Font::PictureOf(uint32_t glyph) const {
  // The entry is made before the drawing, so a blank or a glyph that gets no room keeps an empty
  // picture and isn't tried again. References to entries stay valid when the map grows.
  const auto [entry, isNew] = _face->pictures.try_emplace(glyph);
  Picture& picture = entry->second;
  if (!isNew) return picture;
  if (!_face->library) _face->Open();
  const FT_GlyphSlot slot = _face->drawn->glyph;
  // Unhinted outlines scale to any text size, and embedded bitmaps are refused because the
  // distances come from the outline. A space has no points and ends here.
  if (FT_Load_Glyph(_face->drawn, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 || slot->outline.n_points == 0 ||
      FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0)
    return picture;
  const FT_Bitmap& bitmap = slot->bitmap;
  const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  if (width == 0 || height == 0 || width > kAtlasWidth) return picture;
  const std::optional<std::pair<int, int>> place = _face->Place(width, height);
  if (!place) return picture;

  // Turns the rows around: textures go from the bottom up.
  std::vector<uint8_t> rows(static_cast<size_t>(width) * static_cast<size_t>(height));
  for (int row = 0; row < height; ++row)
    std::memcpy(rows.data() + (height - 1 - row) * width, bitmap.buffer + row * bitmap.pitch,
                static_cast<size_t>(width));
  _face->atlas->Write(place->first, place->second, width, height, rows);
  constexpr float kEm = kPixels;
  // FreeType tells the top of the bitmap above the baseline, while a Rect starts at its bottom: a
  // top of 40 and a height of 52 give -12 pixels, or -0.25 em.
  picture.place = {static_cast<float>(slot->bitmap_left) / kEm, static_cast<float>(slot->bitmap_top - height) / kEm,
                   static_cast<float>(width) / kEm, static_cast<float>(height) / kEm};
  picture.pixels = {static_cast<float>(place->first), static_cast<float>(place->second), static_cast<float>(width),
                    static_cast<float>(height)};
  return picture;
}

}  // namespace engine
