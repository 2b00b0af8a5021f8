#pragma once

// The toolkit draws windows from element trees that a view builds anew for every frame:
//
//     Element greeting(std::string_view name, Roster* roster)
//     {
//         return div().row().gap(8).items(Align::Center).pad(12).bg(rgb(0x0b121a))
//             .hover([](Refinement look) { look.bg(rgb(0x16273e)); })
//             .on_click([roster] { roster->wave(); })
//             .child(image(asset("images/icons/channel.png")).size(22, 22))
//             .child(text(name).weight(700));
//     }
//
// Three rules hold throughout:
//   - Elements, and the lambdas given to them, live for one frame. Never keep one.
//   - Those lambdas run after the view has returned, so they capture by value.
//   - Everything belongs to the UI thread, except where a comment says otherwise.

#include "toolkit/application.h"  // the main loop, tasks, actions, key bindings, menus, clipboard
#include "toolkit/canvas.h"       // elements that paint themselves
#include "toolkit/color.h"        // colours, gradients, shadows
#include "toolkit/element.h"      // the tree: layout, looks, listeners, animations
#include "toolkit/event.h"        // events and listeners; the keyboard focus
#include "toolkit/geometry.h"     // points, rectangles, lengths
#include "toolkit/image.h"        // pictures and the resources folder
#include "toolkit/input_method.h" // what a text input implements for input methods
#include "toolkit/scroll.h"       // scroll handles; lists that build only their visible rows
#include "toolkit/text.h"         // fonts, styled text, shaped lines
#include "toolkit/window.h"       // windows
