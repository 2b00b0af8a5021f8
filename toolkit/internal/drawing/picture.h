#pragma once

#include "toolkit/internal/drawing/surface.h"
#include "toolkit/task.h"

namespace toolkit {

/// The pixels behind an `Image`, and the way to get them.
///
/// A window keeps a picture at the size it shows. So a large one lets go of its own pixels once nobody has scaled them
/// for a while. A miniature stays, which serves small sizes and stands in for the others while they are decoded anew.
class Picture : public std::enable_shared_from_this<Picture> {
public:
    /// Runs off the UI thread.
    using Decoder = std::function<Result<Surface>()>;

    Picture(std::string name, Decoder);
    explicit Picture(Pixels const&);

    /// Starts decoding if need be. None until that has succeeded.
    std::optional<Size> size();
    /// Whether `part` can be scaled to `pixels` without a blur. If it can't, decoding starts.
    bool prepare(Rect part, Size pixels);
    /// From the best there is, once the picture has a size.
    Surface scaled(Rect part, Size pixels);
    /// The work of decoding, for any thread to do once.
    std::function<void()> decoding_job();

    bool is_large() const { return miniature_ != nullptr; }
    bool has_all_pixels() const { return whole_ != nullptr; }
    bool failed() const { return failed_ && !size_; }
    std::string const& name() const { return name_; }
    /// Unlike its address, never used again for another picture.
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

/// The pixels that an image stands for, once there are any.
std::optional<Rect> source_of(Image const&);

} // namespace toolkit
