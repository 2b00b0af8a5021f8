#pragma once

#include "toolkit/internal/drawing/surface.h"

namespace toolkit {

/// The pixels behind an `Image`, and the way to get them.
class Picture : public std::enable_shared_from_this<Picture> {
public:
    /// Runs off the UI thread.
    using Decoder = std::function<Result<Pixels>()>;

    Picture(std::string name, Decoder);
    explicit Picture(Pixels const&);

    /// Starts decoding if need be. None until that has succeeded.
    cairo_surface_t* surface();
    /// 0 until it has been decoded.
    float pixel_count() const { return surface_ ? size_of(surface_.get()).w * size_of(surface_.get()).h : 0; }
    bool failed() const { return failed_; }
    std::string const& name() const { return name_; }
    /// Unlike its address, never used again for another picture.
    uint64_t serial() const { return serial_; }

private:
    static uint64_t next_serial();
    void take(Result<Surface>);

    std::string name_;
    uint64_t serial_ = next_serial();
    Decoder decoder_; ///< until decoding starts
    Surface surface_;
    bool failed_ = false;
};

/// The pixels that an image stands for, once there are any.
std::optional<Rect> source_of(Image const&);

} // namespace toolkit
