#pragma once

/// Host names that end in "localhost" always resolve to this machine.
namespace realm::host {

constexpr auto domain = "localhost";
constexpr auto front_door = "door.localhost";
constexpr auto sign_in = "login.localhost";
constexpr auto classic_edge = "classic.localhost";

} // namespace realm::host
