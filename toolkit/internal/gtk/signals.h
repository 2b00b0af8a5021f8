#pragma once

#include <glib-object.h>

#include <type_traits>

namespace toolkit {

template <auto member>
struct SignalHandler;

template <class Receiver, class R, class... Arguments, R (Receiver::*member)(Arguments...)>
struct SignalHandler<member> {
    /// GLib's boolean type is as wide as an int.
    using Answer = std::conditional_t<std::is_same_v<R, bool>, gboolean, R>;

    static Answer call(gpointer, Arguments... arguments, gpointer receiver)
    {
        return (static_cast<Receiver*>(receiver)->*member)(arguments...);
    }
};

/// Connects a signal to a member function, which takes the signal's parameters without the sender.
template <auto member>
void connect(gpointer sender, char const* signal, gpointer receiver)
{
    g_signal_connect(sender, signal, G_CALLBACK(SignalHandler<member>::call), receiver);
}

} // namespace toolkit
