/*
 * Decodes pictures when their size or pixels are first needed, and scales parts of them for
 * drawing. start_decoding() runs the job in the background, or decodes on the spot if it can't,
 * and both ways end in take(). A large picture also gets a miniature. Its whole pixels go after a
 * while, and its decoder stays to bring them back.
 */
#include "toolkit/internal/drawing/picture.h"

#include "toolkit/internal/desktop/application_state.h"

namespace toolkit {
namespace {

constexpr float large_pixel_count = 1024 * 1024;
constexpr int miniature_shrink = 4;
/// Longer than the pauses while a user resizes a window.
constexpr Duration whole_kept_for = 2s;

} // namespace

Picture::Picture(std::string name, Decoder decoder) : name_(std::move(name)), decoder_(std::move(decoder)) {}

Picture::Picture(Pixels const& pixels)
{
    // No miniature is made here, whatever the size. So is_large() is false and the pixels stay, as
    // there is no decoder to restore them.
    take(to_surface(pixels).map([](Surface whole) { return Decoded{std::move(whole)}; }));
}

uint64_t Picture::next_serial()
{
    static uint64_t last = 0;
    return ++last;
}

Result<Picture::Decoded> Picture::decode(Decoder const& decoder)
{
    Surface whole = TRY(decoder());
    auto const [width, height] = size_of(whole.get());
    if (width * height < large_pixel_count)
        return Decoded{std::move(whole)};
    // At least 1, since a side of 3 pixels would otherwise shrink to 0.
    auto const shrunk = [](float side) { return std::max(static_cast<int>(side) / miniature_shrink, 1); };
    Surface miniature = toolkit::scaled(whole.get(), {0, 0, width, height}, shrunk(width), shrunk(height));
    return Decoded{std::move(whole), std::move(miniature)};
}

std::function<void()> Picture::decoding_job()
{
    // Set when the job is made, not when it runs, so that start_decoding() doesn't start a second
    // one meanwhile.
    decoding_ = true;
    // The job owns a copy of the decoder and only a weak pointer, so the picture may go while it
    // runs. The result is then dropped.
    return [decoder = decoder_, picture = weak_from_this()] {
        post([decoded = std::make_shared<Result<Decoded>>(decode(decoder)), picture] {
            if (auto const alive = picture.lock()) {
                alive->take(std::move(*decoded));
                request_frame();
            }
        });
    };
}

void Picture::start_decoding()
{
    if (whole_ || decoding_ || failed_)
        return;
    Desktop* desktop = application_state().desktop;
    // If the background refuses the job, take() also resets the `decoding_` that making the job
    // has set.
    if (!desktop || !desktop->start_in_background(decoding_job()))
        take(decode(decoder_));
}

void Picture::take(Result<Decoded> decoded)
{
    decoding_ = false;
    // A failure stops further attempts. If an earlier decoding succeeded, its size and miniature
    // remain, and failed() stays false.
    failed_ = !decoded;
    if (failed_)
        return;
    whole_ = std::move(decoded->whole);
    miniature_ = std::move(decoded->miniature);
    size_ = size_of(whole_.get());
    // Depends on the miniature stored above. A small picture keeps its whole pixels, so it can
    // drop the decoder and the file bytes that this may hold.
    if (is_large())
        keep_whole_for_a_while();
    else
        decoder_ = {};
}

void Picture::keep_whole_for_a_while()
{
    letting_go_ = after(whole_kept_for, [this] { whole_.reset(); });
}

std::optional<Size> Picture::size()
{
    if (!size_)
        start_decoding();
    return size_;
}

Rect Picture::in_miniature(Rect part) const
{
    Size const small = size_of(miniature_.get());
    // Taken from the real sizes, because the miniature's sides are rounded down. In a picture of
    // 4000 by 3000 with a miniature of 1000 by 750, a part 800 wide becomes 200 wide.
    float const across = small.w / size_->w, down = small.h / size_->h;
    return {part.x * across, part.y * down, part.w * across, part.h * down};
}

bool Picture::miniature_serves(Rect part, Size pixels) const
{
    return miniature_ && in_miniature(part).w >= pixels.w && in_miniature(part).h >= pixels.h;
}

bool Picture::prepare(Rect part, Size pixels)
{
    if (miniature_serves(part, pixels))
        return true;
    start_decoding();
    // True at once if the decoding ran on the spot, false while it runs in the background.
    return has_all_pixels();
}

Surface Picture::scaled(Rect part, Size pixels)
{
    int const width = static_cast<int>(pixels.w), height = static_cast<int>(pixels.h);
    // Without the whole pixels the miniature has to do, even if it blurs. It exists then, since
    // only large pictures let the whole go.
    if (!whole_ || miniature_serves(part, pixels))
        return toolkit::scaled(miniature_.get(), in_miniature(part), width, height);
    if (is_large())
        keep_whole_for_a_while();
    return toolkit::scaled(whole_.get(), part, width, height);
}

std::optional<Rect> source_of(Image const& image)
{
    auto const size = image ? image.picture->size() : std::nullopt;
    if (!size)
        return {};
    Rect const whole{0, 0, size->w, size->h};
    // An empty part stands for the whole picture. A part that sticks out is cut: at 80 with a
    // width of 50 in a picture 100 wide, 20 remain.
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
    // Asking for the size first starts the decoding, so a failure on the spot is reported by this
    // very call.
    return picture && !picture->size() && picture->failed();
}

Image picture(Pixels const& pixels)
{
    return {std::make_shared<Picture>(pixels)};
}

Image picture_file(Bytes file, size_t max_pixels)
{
    // Shared, so that the copies of the decoder made for each job don't copy the file.
    auto const bytes = std::make_shared<Bytes const>(std::move(file));
    auto const decode = [bytes, max_pixels] { return decode_pixels(*bytes, max_pixels).and_then(to_surface); };
    return {std::make_shared<Picture>("", decode)};
}

} // namespace toolkit
