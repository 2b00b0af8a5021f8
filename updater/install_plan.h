#pragma once

#include "updater/appcast/appcast.h"

namespace updater {

/// The update agent's command-line option. The plan's path follows it.
inline constexpr std::string_view install_plan_option = "--install-plan";

/// The agent prints one status line: `agent_ready`, or `agent_error` and a reason.
inline constexpr std::string_view agent_ready = "READY";
inline constexpr std::string_view agent_error = "ERROR:";

struct InstallPlanArtifact {
    std::string url;
    std::uint64_t content_length = 0;
    std::string ed25519_signature;
    std::optional<std::string> sha256;

    static InstallPlanArtifact from_artifact(AppcastArtifact const&);
};

/// The instructions for the update agent, passed in a JSON file.
struct InstallPlan {
    static constexpr std::uint32_t known_schema = 1;

    std::uint32_t schema = known_schema;
    std::string nonce;
    std::string app_name;
    std::string application_id;
    std::string platform;
    std::string version; ///< The display version exactly as in the feed, so not yet safe as a file name.
    std::string build;
    std::string archive_path;
    std::string staging_directory;
    std::string install_source;
    std::string install_target;
    std::string relaunch_path;
    std::uint32_t parent_pid = 0;
    std::string public_key;
    InstallPlanArtifact artifact;
    std::uint64_t fallback_progress_delay_ms = 700;
};

/// Returns the plan's path. The file appears complete or not at all.
UpdateResult<Path> write_install_plan(InstallPlan, Path const& session_folder);
UpdateResult<InstallPlan> read_install_plan(Path const& file);

} // namespace updater
