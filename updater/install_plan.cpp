#include "updater/install_plan.h"

#include "system/files.h"
#include "system/new_file.h"
#include "updater/records.h"
#include "updater/working_folders.h"

namespace updater {
namespace {

strict_json::Record layout_of(InstallPlan& plan)
{
    auto& artifact = plan.artifact;
    return {"InstallPlan",
            {{"schema", &plan.schema},
             {"nonce", &plan.nonce},
             {"app_name", &plan.app_name},
             {"application_id", &plan.application_id},
             {"platform", &plan.platform},
             {"version", &plan.version},
             {"build", &plan.build},
             {"archive_path", &plan.archive_path, path_string},
             {"staging_directory", &plan.staging_directory, path_string},
             {"install_source", &plan.install_source, path_string},
             {"install_target", &plan.install_target, path_string},
             {"relaunch_path", &plan.relaunch_path, path_string},
             {"parent_pid", &plan.parent_pid},
             {"public_key", &plan.public_key},
             {"artifact", strict_json::Record{"InstallPlanArtifact",
                                              {{"url", &artifact.url},
                                               {"content_length", &artifact.content_length},
                                               {"ed25519_signature", &artifact.ed25519_signature},
                                               {"sha256", &artifact.sha256}}}},
             {"fallback_progress_delay_ms", &plan.fallback_progress_delay_ms}}};
}

} // namespace

InstallPlanArtifact InstallPlanArtifact::from_artifact(AppcastArtifact const& artifact)
{
    return {artifact.url.to_string(), artifact.content_length, artifact.ed25519_signature, artifact.sha256};
}

UpdateResult<Path> write_install_plan(InstallPlan plan, Path const& session_folder)
{
    TRY(make_folder(session_folder));
    auto const json = TRY(record_to_json(layout_of(plan)));

    auto const part = session_folder / "install-plan.json.part";
    auto const whole = session_folder / "install-plan.json";
    auto const file = TRY(at(part, NewFile::create(part)));
    TRY(at(part, file.write(as_bytes(json))));
    TRY(at(part, flush_to_disk(part)));
    TRY(at(whole, files::rename(part, whole)));
    return whole;
}

UpdateResult<InstallPlan> read_install_plan(Path const& file)
{
    InstallPlan plan;
    TRY(read_record(file, layout_of(plan)));
    if (plan.schema != InstallPlan::known_schema)
        return refuse(UpdateError::Install, "the install plan schema is unsupported");
    return plan;
}

} // namespace updater
