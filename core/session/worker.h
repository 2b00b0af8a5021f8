#pragma once
#include "core/session/client_line.h"
#include "core/session/recorder.h"
#include "core/session/sign_out_latch.h"
#include "core/session/worker_setting.h"

namespace session {

/// What a network thread owns for its whole lifetime and lends to each sign-in and session.
struct Worker {
    ProductKind product;
    ClientLine client;
    std::unique_ptr<LiveFeedRecorderFactory> recorders;
    std::shared_ptr<SignOutLatch> credentials;
    WorkerSetting setting;
};

} // namespace session
