/*
 * Finds, opens and draws fonts. Fonts reads a list of names from fonts.xml and looks for the files
 * in the system's, the user's and the program's own folders; a file is opened as a FontFace when
 * first needed. Choose picks the face that has a character, going on to fallbacks if the font
 * lacks it. A FontFace opens its file twice: HarfBuzz gives the measures, FreeType the pictures of
 * glyphs.
 */
#include "platform/text/Font.h"

#include "base/Content.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Xml.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <unordered_map>

namespace platform {

// FreeType's side of a face. `pixels` is the size last set and `has` remembers answers, so both
// change even in const methods of FontFace.
struct FontFace::FreeType {
    FT_Face face = nullptr;
    float pixels = 0;
    mutable std::unordered_map<char32_t, bool> has;

    static FT_Library Library() {
        static FT_Library library = [] {
            FT_Library made = nullptr;
            if (FT_Init_FreeType(&made)) throw std::runtime_error("no glyphs: FreeType does not start");
            return made;
        }();
        return library;
    }
};

FontFace::FontFace(const std::string& file) : _freeType(std::make_unique<FreeType>()) {
    // Comes before anything of HarfBuzz is made, so a failure here leaves nothing of that behind.
    if (FT_New_Face(FreeType::Library(), file.c_str(), 0, &_freeType->face))
        throw std::runtime_error(file + ": no font that can be read");
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    _shaper = hb_font_create(face);
    // HarfBuzz measures in the font's units unless told otherwise. With 1000 units per em, an
    // ascender of 800 and a descender of -200 become .8 and .2, to be multiplied by the size of
    // the text.
    _unit = 1.f / static_cast<float>(hb_face_get_upem(face));
    // HarfBuzz counts references: the font holds the face and the face the blob, so only our own
    // shares are given up.
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    hb_font_extents_t extents{};
    hb_font_get_h_extents(_shaper, &extents);
    _ascent = static_cast<float>(extents.ascender) * _unit;
    _descent = static_cast<float>(-extents.descender) * _unit;
}

FontFace::~FontFace() {
    hb_font_destroy(_shaper);
    FT_Done_Face(_freeType->face);
}

bool FontFace::Has(char32_t character) const {
    // One lookup both finds an old answer and makes room for a new one; FreeType is asked once per
    // character.
    const auto [known, isNew] = _freeType->has.try_emplace(character);
    if (isNew) known->second = FT_Get_Char_Index(_freeType->face, character) != 0;
    return known->second;
}

GlyphPicture FontFace::Draw(uint32_t glyph, float pixels, float shift, bool slanted) const {
    const FT_Face face = _freeType->face;
    if (_freeType->pixels != pixels) {
        // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: 12.5 pixels
        // become 800.
        FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72);
        _freeType->pixels = pixels;
    }
    // In 16.16 fixed point 0x3800 is about .22, so a slanted glyph moves right by that share of
    // its height.
    FT_Matrix slant{0x10000, slanted ? 0x3800 : 0, 0, 0x10000};
    FT_Vector move{std::lround(shift * 64), 0};
    // The face keeps its transform, so it is set on each call, even for an upright glyph that is
    // not shifted.
    FT_Set_Transform(face, &slant, &move);
    // Light hinting sharpens the horizontal strokes and leaves the widths, which are counted on, as they are.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT) || FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL))
        return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    GlyphPicture picture{face->glyph->bitmap_left,
                         face->glyph->bitmap_top,
                         static_cast<int>(bitmap.width),
                         static_cast<int>(bitmap.rows),
                         {}};
    for (unsigned row = 0; row < bitmap.rows; ++row) {
        // Rows in FreeType's bitmap lie `pitch` bytes apart, which may be more than their width.
        // Copying row by row leaves the padding out.
        const uint8_t* from = bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch;
        picture.coverage.insert(picture.coverage.end(), from, from + bitmap.width);
    }
    return picture;
}

// All fonts by name and the files behind them, opened when a text first needs them and then kept.
class Fonts {
public:
    static Fonts& All() {
        static Fonts all;
        return all;
    }
    const Font* Find(std::string_view name) const {
        // The pointer stays valid, since the lists change only in the constructor.
        for (const Font& font : _fonts)
            if (font._name == name) return &font;
        return nullptr;
    }
    const Font& First() const { return _fonts.front(); }

    // nullptr: there is no such file.
    const FontFace* Face(int index) {
        if (index < 0) return nullptr;
        File& file = _files[static_cast<size_t>(index)];
        if (!file.face && !file.path.empty()) try {
                file.face = std::make_unique<FontFace>(file.path);
            } catch (const std::exception& e) {
                Log(LogLevel::Error, e.what());
                // Without its path the file is not tried again, so the error is logged once and
                // the face stays nullptr.
                file.path.clear();
            }
        return file.face.get();
    }

    Font::Choice Choose(const Font& font, char32_t character, bool bold, bool italic) {
        // 0 is regular, 1 bold, 2 italic and 3 both, the order of `styles` in the constructor.
        const int style = (bold ? 1 : 0) + (italic ? 2 : 0);
        if (const FontFace* own = Face(font._files[style]); own && own->Has(character)) return {own, false};
        // Fallbacks are asked in the order of the list, each in bold first if the text is bold or
        // the font heavy, then in regular. Their italic files are not used; the second value asks
        // for a slant instead.
        for (const Font& fallback : _fallbacks)
            for (const int weight : {bold || font._isHeavy ? 1 : 0, 0})
                if (const FontFace* face = Face(fallback._files[weight]); face && face->Has(character))
                    return {face, italic};
        return {AnyFace(font, style), false};  // It shows a box in place of the glyph.
    }

private:
    struct File {
        std::string path;
        std::unique_ptr<FontFace> face;
    };

    Fonts() {
        std::map<std::string, std::string> found;
        const char* home = std::getenv("HOME");
        for (const std::filesystem::path& folder :
             {std::filesystem::path("/usr/share/fonts"), std::filesystem::path("/usr/local/share/fonts"),
              std::filesystem::path(home ? home : "/") / ".local/share/fonts", ContentPath("fonts")}) {
            std::error_code none;
            // A folder that is missing or cannot be read yields the end at once instead of
            // throwing.
            for (std::filesystem::recursive_directory_iterator entry(folder, none), end; entry != end;
                 entry.increment(none))
                found.emplace(entry->path().filename(), entry->path());
        }
        const auto path = ContentPath("fonts/fonts.xml");
        const XmlFile list("fonts.xml", ReadFile(path));
        for (const auto node : list.Root().children()) {
            Font font;
            font._name = node.attribute("name").value();
            font._isHeavy = node.attribute("heavy").as_bool();
            const char* const styles[] = {"regular", "bold", "italic", "boldItalic"};
            for (int style = 0; style < 4; ++style)
                if (const auto file = node.attribute(styles[style])) font._files[style] = AddFile(file.value(), found);
            (std::string_view(node.name()) == "font" ? _fonts : _fallbacks).push_back(std::move(font));
        }
        // Opens at least one face at the start. It is kept, so from then on First has a font and
        // AnyFace does not come back empty.
        if (_fonts.empty() || !AnyFace(_fonts.front(), 0))
            throw std::runtime_error("no font of " + path.string() + " is installed");
    }

    int AddFile(const std::string& name, const std::map<std::string, std::string>& found) {
        const auto file = found.find(name);
        if (file == found.end()) {
            Log(LogLevel::Warning, "font " + name + " is not installed");
            return -1;
        }
        _files.push_back({file->second, nullptr});
        return static_cast<int>(_files.size()) - 1;
    }

    // Tries the wanted style, the font's regular file, the first font's, and then whatever file
    // opens.
    const FontFace* AnyFace(const Font& font, int style) {
        for (const int file : {font._files[style], font._files[0], _fonts.front()._files[0]})
            if (const FontFace* face = Face(file)) return face;
        for (size_t i = 0; i < _files.size(); ++i)
            if (const FontFace* face = Face(static_cast<int>(i))) return face;
        return nullptr;
    }

    std::vector<Font> _fonts, _fallbacks;
    std::vector<File> _files;
};

Font::Choice Font::Choose(char32_t character, bool bold, bool italic) const {
    return Fonts::All().Choose(*this, character, bold, italic);
}

// An empty name stands for the first font of the list.
const Font* Font::Find(std::string_view name) { return name.empty() ? &Fonts::All().First() : Fonts::All().Find(name); }

bool FromText(std::string_view name, FontRef& font) {
    const Font* found = Font::Find(name);
    // An unknown name leaves `font` as it was.
    if (found) font = found;
    return found != nullptr;
}

}  // namespace platform
