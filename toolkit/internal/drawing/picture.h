#pragma once

#include "toolkit/internal/drawing/surface.h"
#include "toolkit/task.h"

namespace toolkit {

/// The pixels behind an `Image`, and the function that decodes them.
///
/// A window caches each picture at the size shown. So a large picture frees its own pixels when they haven't been
/// scaled for a while. A miniature stays: it serves small sizes, and larger sizes until the picture is decoded again.
class Picture : public std::enable_shared_from_this<Picture> {
public:
    /// May run on any thread.
    using Decoder = std::function<Result<Surface>()>;

    Picture(std::string name, Decoder);
    explicit Picture(Pixels const&);

    /// Returns none until decoding has succeeded. Starts decoding if necessary.
    std::optional<Size> size();
    /// Returns whether `part` can be scaled to `pixels` without a blur. Starts decoding if necessary.
    bool prepare(Rect part, Size pixels);
    /// Scales the best pixels available. The picture must have a size.
    Surface scaled(Rect part, Size pixels);
    /// Returns a function that decodes the picture, to be called once on any thread.
    std::function<void()> decoding_job();

    bool is_large() const { return miniature_ != nullptr; }
    bool has_all_pixels() const { return whole_ != nullptr; }
    bool failed() const { return failed_ && !size_; }
    std::string const& name() const { return name_; }
    /// A number that, unlike the address, is never reused for another picture.
    uint64_t serial() const { return serial_; }

private:
    struct Decoded {
        Surface whole, miniature;
    };

    static uint64_t next_serial();
    static Result<Decoded> decode(Decoder const&);
    void start_decoding();
    void take(Result<Decoded>);
    void keep_whole_for_a_while();
    bool miniature_serves(Rect part, Size pixels) const;
    Rect in_miniature(Rect part) const;

    std::string name_;
    uint64_t serial_ = next_serial();
    Decoder decoder_;
    std::optional<Size> size_;
    Surface whole_, miniature_;
    Task letting_go_;
    bool decoding_ = false, failed_ = false;
};

/// Returns the part of the picture that an image shows, or none until the picture is decoded.
std::optional<Rect> source_of(Image const&);

} // namespace toolkit
