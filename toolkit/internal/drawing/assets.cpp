#include "toolkit/internal/drawing/assets.h"

#include "toolkit/decode_ahead.h"
#include "toolkit/internal/drawing/picture.h"
#include "toolkit/task.h"

#include <cstring>
#include <map>
#include <thread>

namespace toolkit {
namespace {

/// Long enough for switching back and forth between two backgrounds.
constexpr Duration kept_unused_for = 10s;

struct Asset {
    std::shared_ptr<Picture> picture;
    std::optional<Task> dropping;

    /// Small pictures stay, so that each icon is decoded only once.
    bool is_dispensable() const { return picture.use_count() == 1 && picture->is_large(); }
};

auto& assets()
{
    static auto* const by_path = new std::map<std::string, Asset, std::less<>>;
    return *by_path;
}

/// Cairo's reader fills the surface without another copy. Unlike the decoder for untrusted files, it reads no
/// environment variables, which the toolkit changes while it starts.
Result<Surface> read_png(ByteView file)
{
    auto const read = [](void* unread, unsigned char* out, unsigned count) {
        ByteView& rest = *static_cast<ByteView*>(unread);
        if (count > rest.size())
            return CAIRO_STATUS_READ_ERROR;
        std::memcpy(out, rest.data(), count);
        rest = rest.subspan(count);
        return CAIRO_STATUS_SUCCESS;
    };
    Surface surface(cairo_image_surface_create_from_png_stream(read, &file));
    if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS)
        return fail("the picture is damaged");
    return surface;
}

Result<Surface> decode_asset(std::string const& path)
{
    Bytes const file = TRY(read_asset(path));
    return path.ends_with(".png") ? read_png(file) : decode_pixels(file).and_then(to_surface);
}

} // namespace

Image asset(std::string_view path)
{
    if (auto const known = assets().find(path); known != assets().end()) {
        known->second.dropping.reset();
        return {known->second.picture};
    }
    auto const decode = [file = std::string(path)] { return decode_asset(file); };
    auto const picture = std::make_shared<Picture>(std::string(path), decode);
    assets().emplace(path, Asset{picture});
    return {picture};
}

void decode_ahead(std::string_view png)
{
    std::thread(asset(png).picture->decoding_job()).detach();
}

void release_unused_assets()
{
    for (auto& [path, entry] : assets())
        if (!entry.dropping && entry.is_dispensable())
            entry.dropping = after(kept_unused_for, [path = path] { assets().erase(path); });
}

} // namespace toolkit
