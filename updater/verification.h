#pragma once

#include "system/mapped_file.h"
#include "updater/appcast/appcast.h"

namespace updater {

/// Accepts only a regular file with the announced length and digest and the publisher's signature. Returns the verified
/// bytes, which later writes to the file don't change. Only these bytes may be unpacked.
UpdateResult<MappedFile> verify_update_signature(Path const& archive, AppcastArtifact const&,
                                                 std::string_view public_key);

/// Decodes the base64 text of an Ed25519 public key into its 32 bytes.
UpdateResult<Bytes> decode_public_key(std::string_view);

} // namespace updater
