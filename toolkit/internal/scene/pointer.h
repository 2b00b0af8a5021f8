#pragma once

#include "toolkit/internal/scene/node.h"

#include <vector>

namespace toolkit {

/// The pointer in one window: what it is over, what it has pressed and what it drags.
class Pointer {
public:
    /// `regions` are the window's nodes that have a behaviour, back to front.
    explicit Pointer(std::vector<Node*> const& regions) : regions_(regions) {}

    /// Updates the hovered nodes after a new frame has replaced all nodes.
    void find_again();
    /// Takes a press, release, move or wheel event.
    void handle(Event);
    void leave_window();
    /// Clears `slipped` of the nodes that the user has scrolled under the pointer.
    void reach_scrolled();

    std::optional<Point> position() const { return position_; }
    bool is_pressed() const { return press_.has_value(); }
    /// Front to back.
    std::span<Node* const> hovered() const { return hovered_; }
    Cursor cursor() const;
    /// The part of the title bar that a press would act on.
    std::optional<Area> area() const;

private:
    struct Press {
        Point position;
        int clicks;
        Cursor cursor;
        std::optional<Area> area;
        std::vector<uint64_t> keys; ///< of the pressed nodes
        std::optional<uint64_t> payload;
        bool dragging = false;
    };

    std::vector<Node*> nodes_under(Event::Type) const;
    std::vector<uint64_t> keys_around_pointer() const;
    /// `reaches` tells whether the user has aimed at the hovered nodes, which a new frame or a drag doesn't imply.
    void update_hover(bool reaches);
    size_t send(Event&, std::span<Node* const> under);
    void send_as(Event::Type, Event, std::span<Node* const> under);
    void press(Event);
    void move(Event);
    void release(Event);
    void wheel(Event);

    std::vector<Node*> const& regions_;
    std::optional<Point> position_;
    std::vector<Node*> hovered_;
    std::vector<uint64_t> hovered_keys_;
    Instant changed_at_;                 ///< when `hovered_keys_` changed
    std::vector<uint64_t> reached_keys_; ///< of the nodes that the user last aimed at
    std::optional<Press> press_;         ///< of the left button
};

} // namespace toolkit
