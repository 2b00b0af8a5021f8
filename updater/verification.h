#pragma once

#include "system/mapped_file.h"
#include "updater/appcast/appcast.h"

namespace updater {

/// Passes only a plain file of the announced length and digest, all of which the holder of the key has signed.
/// Answers the bytes that have passed, which no write to the file changes. Nothing else may be unpacked.
UpdateResult<MappedFile> verify_update_signature(Path const& archive, AppcastArtifact const&,
                                                 std::string_view public_key);

/// The 32 bytes that a key's base64 spells.
UpdateResult<Bytes> decode_public_key(std::string_view);

} // namespace updater
