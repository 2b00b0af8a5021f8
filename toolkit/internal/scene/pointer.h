#pragma once

#include "toolkit/internal/scene/node.h"

#include <vector>

namespace toolkit {

/// The pointer in one window: what it is over, what it has pressed and what it drags.
class Pointer {
public:
    /// `regions` are the window's nodes that have a behaviour, back to front.
    explicit Pointer(std::vector<Node*> const& regions) : regions_(regions) {}

    /// A new frame has been placed; the nodes of the old one are gone.
    void find_again();
    /// Takes a press, release, move or wheel event.
    void handle(Event);
    void leave_window();
    /// What the user has scrolled to the pointer has not slipped there.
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
        std::vector<uint64_t> keys; ///< of the nodes that it reached
        std::optional<uint64_t> payload;
        bool dragging = false;
    };

    std::vector<Node*> nodes_under(Event::Type) const;
    std::vector<uint64_t> keys_around_pointer() const;
    /// A new frame, and a move during a press, reach nothing.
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
    Instant changed_at_;                 ///< when these did
    std::vector<uint64_t> reached_keys_; ///< of the nodes that it was aimed at last
    std::optional<Press> press_;         ///< of the left button
};

} // namespace toolkit
