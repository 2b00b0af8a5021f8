#include "toolkit/internal/drawing/fonts.h"

#include "system/strings.h"
#include "toolkit/internal/drawing/resources.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangofc-fontmap.h>

#include <array>
#include <cmath>
#include <map>

namespace toolkit {
namespace {

/// A font family as named in the designs, and the face that draws it.
struct Typeface {
    std::string_view family;
    std::string_view face;
    std::array<std::string_view, 2> files; ///< in the resources folder; none for a system font
    int heaviest = PANGO_WEIGHT_HEAVY;     ///< lower for a heavy face, which must not be emboldened further
};

// The first typeface is the default.
constexpr std::array typefaces{
    Typeface{"BlizzardGlobal", "Ombrivantel Text", {"fonts/bl.ttf", "fonts/bl-bold.ttf"}},
    Typeface{"Eurostile Extd", "Ombrivantel Wide", {"fonts/eurostileext-med.otf"}, PANGO_WEIGHT_MEDIUM},
    Typeface{"Eurostile", "Play", {"fonts/eurostile-reg.otf", "fonts/eurostile-bol.otf"}},
    Typeface{"Friz Quadrata TT", "Ombrivantel Hall", {"fonts/frizqt.ttf"}, PANGO_WEIGHT_SEMIBOLD},
    Typeface{"Menlo", "DejaVu Sans Mono"},
    Typeface{"monospace", "DejaVu Sans Mono"},
};

/// Draws arrows, ticks and boxes in DejaVu Sans; other scripts use the system's fonts. If each font description named
/// this face instead, Pango would search twice: by the description, and by the name of the font alone.
constexpr char const* fallback_rule = R"(<fontconfig><match>
    <test name="family" qual="all" compare="not_eq"><string>emoji</string></test>
    <edit name="family" mode="append_last" binding="strong"><string>DejaVu Sans</string></edit>
</match></fontconfig>)";

constexpr float default_line_proportion = 1.5f;

/// The toolkit's fonts, in a configuration of their own: the process's font configuration stays unchanged.
class FontLibrary {
public:
    FontLibrary()
    {
        Owned<FcConfig, FcConfigDestroy> const config(FcInitLoadConfigAndFonts());
        for (Typeface const& typeface : typefaces)
            for (std::string_view file : typeface.files)
                if (!file.empty())
                    add_file(*config, file);
        FcConfigParseAndLoadFromMemory(config.get(), reinterpret_cast<FcChar8 const*>(fallback_rule), FcTrue);

        GRef<PangoFontMap> const map(pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT));
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map.get()), config.get());
        context.reset(pango_font_map_create_context(map.get()));

        // Advances and positions in whole pixels, or the letters are spaced unevenly.
        Owned<cairo_font_options_t, cairo_font_options_destroy> const options(cairo_font_options_create());
        cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(options.get(), CAIRO_HINT_METRICS_ON);
        cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
        pango_cairo_context_set_font_options(context.get(), options.get());
        pango_context_set_round_glyph_positions(context.get(), TRUE);
        pango_context_set_base_dir(context.get(), PANGO_DIRECTION_LTR);
        pango_context_set_language(context.get(), pango_language_from_string("en"));
    }

    GRef<PangoContext> context;
    std::map<std::tuple<uint16_t, int, int, bool>, Face> faces;
    std::vector<std::string_view> rejected;

private:
    void add_file(FcConfig& config, std::string_view file)
    {
        auto const path = asset_path(file);
        if (!path)
            return;
        auto const count = [&config] {
            FcFontSet const* ours = FcConfigGetFonts(&config, FcSetApplication);
            return ours ? ours->nfont : 0;
        };
        int const before = count();
        FcConfigAppFontAddFile(&config, reinterpret_cast<FcChar8 const*>(path->c_str()));
        if (count() == before)
            rejected.push_back(file);
    }
};

/// Never destroyed: render nodes that GTK still holds at exit refer to its fonts.
FontLibrary& library()
{
    static auto* const fonts = new FontLibrary;
    return *fonts;
}

std::vector<std::string>& family_names()
{
    static std::vector<std::string> names{std::string(typefaces.front().family)};
    return names;
}

/// A family that isn't in `typefaces` is looked up by name among the system's fonts.
Typeface typeface_of(Family family)
{
    std::string_view const name = family_names()[family.index];
    auto const known = std::ranges::find(typefaces, name, &Typeface::family);
    return known != typefaces.end() ? *known : Typeface{name, name};
}

Face load_face(Family family, int pango_size, int weight, bool italic)
{
    Typeface const typeface = typeface_of(family);
    Face face;
    face.description.reset(pango_font_description_new());
    PangoFontDescription* description = face.description.get();
    pango_font_description_set_family(description, std::string(typeface.face).c_str());
    pango_font_description_set_absolute_size(description, pango_size);
    pango_font_description_set_weight(
        description, static_cast<PangoWeight>(std::clamp<int>(weight, PANGO_WEIGHT_THIN, typeface.heaviest)));
    pango_font_description_set_style(description, italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);

    // Pango's own metrics would lay out a sample text, which searches the system's fonts twice more.
    if (GRef<PangoFont> const font{pango_context_load_font(text_context(), description)}) {
        hb_font_extents_t extents{};
        hb_font_get_extents_for_direction(pango_font_get_hb_font(font.get()), HB_DIRECTION_LTR, &extents);
        face.ascent = std::ceil(static_cast<float>(extents.ascender) / PANGO_SCALE);
        face.descent = std::ceil(static_cast<float>(-extents.descender) / PANGO_SCALE);
    }
    return face;
}

} // namespace

Family family(std::string_view name)
{
    auto& names = family_names();
    auto const index = static_cast<size_t>(std::ranges::find(names, name) - names.begin());
    if (index == names.size())
        names.emplace_back(name);
    return {static_cast<uint16_t>(index)};
}

Result<void> load_fonts()
{
    if (library().rejected.empty())
        return {};
    return fail("not a usable font: " + strings::join(library().rejected, ", "));
}

float TextStyle::line() const
{
    return line_height > 0 ? line_height : std::round(size * default_line_proportion);
}

Face const& face(Family family, float size, int weight, bool italic)
{
    // Sizes are rounded, so that an animated size doesn't load a new font for every frame.
    constexpr float steps_per_pixel = 4;
    auto const pango_size =
        static_cast<int>(std::max(std::round(size * steps_per_pixel), 1.f) * PANGO_SCALE / steps_per_pixel);
    Face& known = library().faces[{family.index, pango_size, weight, italic}];
    if (!known.description)
        known = load_face(family, pango_size, weight, italic);
    return known;
}

PangoContext* text_context()
{
    return library().context.get();
}

} // namespace toolkit
