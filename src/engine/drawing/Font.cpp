#include "engine/drawing/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include <array>
#include <cmath>
#include <filesystem>
#include <map>

#include "engine/runtime/Error.h"

namespace Engine {

namespace {

/// Above this size in pixels, hinting no longer makes a glyph sharper.
constexpr float LargestFittedSize = 60;

constexpr const char* FontFolder = "/usr/share/fonts/truetype/roboto/unhinted/";

constexpr const char* Substitutes[] = {
    "/usr/share/fonts-droid-fallback/truetype/DroidSansFallback.ttf",  // Chinese, Japanese, Korean
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",                 // Arabic, Hebrew, Armenian, Georgian
    "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf",      // emoji
};

}  // namespace

struct FontFace::Library {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    hb_buffer_t* buffer = nullptr;
    float size = 0;

    ~Library() {
        if (buffer) hb_buffer_destroy(buffer);
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
        if (library) FT_Done_FreeType(library);
    }
};

FontFace::FontFace(const std::string& path) : _library(std::make_unique<Library>()) {
    if (FT_Init_FreeType(&_library->library) ||
        FT_New_Face(_library->library, path.c_str(), 0, &_library->face)) {
        throw ResourceNotFoundError("there is no font at " + path);
    }
    const FT_Face face = _library->face;
    const auto unit = static_cast<float>(face->units_per_EM);
    _ascent = static_cast<float>(face->ascender) / unit;
    _descent = static_cast<float>(-face->descender) / unit;

    hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
    hb_face_t* shaperFace = hb_face_create(blob, 0);
    _library->shaper = hb_font_create(shaperFace);
    hb_face_destroy(shaperFace);
    hb_blob_destroy(blob);
    hb_font_set_scale(_library->shaper, face->units_per_EM, face->units_per_EM);
    _library->buffer = hb_buffer_create();
}

FontFace::~FontFace() = default;

FontFace::GlyphPicture FontFace::Draw(uint32_t glyph, float pixelSize, float shift) const {
    const FT_Face face = _library->face;
    if (_library->size != pixelSize) {
        FT_Set_Char_Size(face, 0, std::lround(pixelSize * 64), 72, 72);
        _library->size = pixelSize;
    }
    // Light hinting moves outlines only up and down, so letters keep their distances.
    const FT_Int32 flags = pixelSize <= LargestFittedSize ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING;
    GlyphPicture picture;
    if (FT_Load_Glyph(face, glyph, flags | FT_LOAD_NO_BITMAP)) return picture;
    FT_Outline_Translate(&face->glyph->outline, std::lround(shift * 64), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return picture;

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    picture.width = static_cast<int>(bitmap.width);
    picture.height = static_cast<int>(bitmap.rows);
    picture.left = face->glyph->bitmap_left;
    picture.bottom = face->glyph->bitmap_top - picture.height;
    picture.coverage.reserve(static_cast<size_t>(picture.width) * picture.height);
    for (int row = picture.height - 1; row >= 0; row--) {
        const uint8_t* pixels = bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch;
        picture.coverage.insert(picture.coverage.end(), pixels, pixels + picture.width);
    }
    return picture;
}

std::vector<FontFace::ShapedGlyph> FontFace::Shape(const std::string& text, size_t first, size_t length,
                                                   bool isRightToLeft) const {
    hb_buffer_t* buffer = _library->buffer;
    hb_buffer_clear_contents(buffer);
    hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(first),
                       static_cast<int>(length));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(_library->shaper, buffer, nullptr, 0);
    if (isRightToLeft) hb_buffer_reverse(buffer);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = 1.0f / static_cast<float>(_library->face->units_per_EM);
    std::vector<ShapedGlyph> glyphs;
    glyphs.reserve(count);
    for (unsigned i = 0; i < count; i++) {
        glyphs.push_back({infos[i].codepoint, infos[i].cluster,
                          static_cast<float>(positions[i].x_offset) * unit,
                          static_cast<float>(positions[i].y_offset) * unit,
                          static_cast<float>(positions[i].x_advance) * unit});
    }
    return glyphs;
}

Font::Font(std::string name, const std::string& regularPath, const std::string& boldPath)
    : _name(std::move(name)), _regular(regularPath), _bold(boldPath) {}

const std::shared_ptr<Font>& Font::Find(const std::string& name) {
    static auto& fonts = *new std::map<std::string, std::shared_ptr<Font>>;
    auto& font = fonts[name];
    if (!font) {
        const std::string folder = FontFolder;
        if (name == "Roboto") {
            font = std::make_shared<Font>(name, folder + "RobotoTTF/Roboto-Regular.ttf",
                                          folder + "RobotoTTF/Roboto-Bold.ttf");
        } else if (name == "Roboto Condensed") {
            font = std::make_shared<Font>(name, folder + "RobotoCondensed-Regular.ttf",
                                          folder + "RobotoCondensed-Bold.ttf");
        } else {
            throw ResourceNotFoundError("there is no font named " + name);
        }
    }
    return font;
}

const FontFace* Font::Substitute(size_t index) {
    static auto& faces = *new std::array<std::unique_ptr<FontFace>, std::size(Substitutes)>;
    if (index >= faces.size()) return nullptr;
    if (!faces[index]) {
        // Without this font, show boxes: an error would break a whole screen, for a character that anyone can
        // write.
        if (!std::filesystem::exists(Substitutes[index])) return &Default()->Face(false);
        faces[index] = std::make_unique<FontFace>(Substitutes[index]);
    }
    return faces[index].get();
}

}  // namespace Engine
