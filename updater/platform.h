#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace updater {

enum class UpdatePlatform : std::uint8_t { MacOs, WindowsX86_64, WindowsAarch64, LinuxX86_64 };

inline constexpr auto running_platform = UpdatePlatform::LinuxX86_64;

/// The programs in every release, without the file suffix of the platform.
namespace program {
inline constexpr std::string_view client = "ombrivantel-app";
inline constexpr std::string_view launcher = "Ombrivantel";
inline constexpr std::string_view agent = "ombrivantel-updater-agent";
} // namespace program

struct PlatformFacts {
    std::string_view key;    ///< The name of the platform in feeds and install plans.
    std::string_view family; ///< Another name that an `enclosure` in a feed may use.
    std::string_view program_suffix;
    std::string_view system_name;    ///< For error texts.
    std::string_view signature_name; ///< The kind of program signature, for error texts.

    std::string file_of(std::string_view program) const { return std::string(program).append(program_suffix); }
};

/// Indexed by `UpdatePlatform`.
inline constexpr PlatformFacts platforms[] = {
    {"macos", "macos", "", "macOS", "code"},
    {"windows-x86_64", "windows", ".exe", "Windows", "Authenticode"},
    {"windows-aarch64", "windows", ".exe", "Windows", "Authenticode"},
    {"linux-x86_64", "linux", "", "Linux", "Ed25519"},
};

constexpr PlatformFacts const& facts_of(UpdatePlatform platform)
{
    return platforms[static_cast<std::size_t>(platform)];
}

} // namespace updater
