#pragma once

#include "toolkit/image.h"

#include <map>
#include <tuple>

namespace ui {

enum class StripEdge : std::uint8_t { Top, Bottom };

/// The look of a modal. `Alarm` is for lost connections and other bad news.
enum class Dressing : std::uint8_t { Normal, Alarm };

/// A cache of computed pictures for modals and window chrome, with one picture for each size in whole pixels.
class ModalTextureCache {
public:
    /// Scan lines in a picture one pixel wide, to be stretched sideways.
    toolkit::Image scanlines(float height);
    toolkit::Image alarm_scanlines(float height);
    /// Dark corners, to be stretched over a window.
    toolkit::Image vignette();
    toolkit::Image hazard_stripes(float width);
    toolkit::Image sc2_strip(float width, StripEdge, Dressing);
    toolkit::Image wc3_panel(float width, float height, Dressing);

private:
    template <class... Key>
    using Images = std::map<std::tuple<Key...>, toolkit::Image>;

    Images<int, Dressing> scanlines_;
    Images<> vignette_;
    Images<int> stripes_;
    Images<int, StripEdge, Dressing> strips_;
    Images<int, int, Dressing> panels_;
};

/// Computes the pictures. Sizes are in logical pixels, each of which is two pixels wide and high in the picture.
namespace modal_pixels {

inline constexpr int strip_height = 58;
inline constexpr int stripes_height = 8;

toolkit::Pixels scanlines(int height, Dressing);
toolkit::Pixels vignette();
toolkit::Pixels hazard_stripes(int width);
toolkit::Pixels sc2_strip(int width, StripEdge, Dressing);
toolkit::Pixels wc3_panel(int width, int height, Dressing);

} // namespace modal_pixels
} // namespace ui
