#include "toolkit/internal/drawing/picture.h"

#include "toolkit/internal/desktop/application_state.h"

namespace toolkit {

Picture::Picture(std::string name, Decoder decoder) : name_(std::move(name)), decoder_(std::move(decoder)) {}

Picture::Picture(Pixels const& pixels)
{
    take(to_surface(pixels));
}

uint64_t Picture::next_serial()
{
    static uint64_t last = 0;
    return ++last;
}

void Picture::take(Result<Surface> decoded)
{
    failed_ = !decoded;
    if (decoded)
        surface_ = *std::move(decoded);
}

cairo_surface_t* Picture::surface()
{
    if (!decoder_)
        return surface_.get();
    auto const decode = [decoder = std::exchange(decoder_, {})] { return decoder().and_then(to_surface); };

    Desktop* desktop = application_state().desktop;
    bool const in_background = desktop && desktop->start_in_background([decode, picture = weak_from_this()] {
        post([decoded = std::make_shared<Result<Surface>>(decode()), picture] {
            if (auto const alive = picture.lock()) {
                alive->take(std::move(*decoded));
                request_frame();
            }
        });
    });
    if (!in_background)
        take(decode());
    return surface_.get();
}

std::optional<Rect> source_of(Image const& image)
{
    cairo_surface_t* surface = image ? image.picture->surface() : nullptr;
    if (!surface)
        return {};
    Rect const whole{0, 0, size_of(surface).w, size_of(surface).h};
    Rect const source = image.part.empty() ? whole : image.part.intersection(whole);
    return source.empty() ? std::nullopt : std::optional(source);
}

std::optional<Size> Image::size() const
{
    auto const source = source_of(*this);
    return source ? std::optional(Size{source->w, source->h}) : std::nullopt;
}

bool Image::failed() const
{
    return picture && !picture->surface() && picture->failed();
}

Image picture(Pixels const& pixels)
{
    return {std::make_shared<Picture>(pixels)};
}

Image picture_file(Bytes file, size_t max_pixels)
{
    auto const bytes = std::make_shared<Bytes const>(std::move(file));
    return {std::make_shared<Picture>("", [bytes, max_pixels] { return decode_pixels(*bytes, max_pixels); })};
}

} // namespace toolkit
