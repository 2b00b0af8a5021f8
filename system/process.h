#pragma once

#include "system/descriptor.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/secret.h"

/// A program and how to start it. The arguments don't pass through a shell.
struct Command {
    enum class Output { Inherited, Piped, Discarded };

    Path program; ///< A bare name is looked up in `PATH`.
    std::vector<std::string> arguments;
    Environment::Variables environment; ///< Added to our own variables, which it overrides.
    std::optional<std::string> input;   ///< A few bytes for standard input, which stays open. If absent, `/dev/null`.
    Output output = Output::Inherited;  ///< Standard output.
    Output errors = Output::Inherited;  ///< Standard error; `Piped` means the pipe of standard output.
    std::optional<ByteView> input_file; ///< In place of `input`: any number of bytes, then the end of the file.
};

/// A program that we started. The destructor ends the program, unless it was detached.
class Process {
public:
    /// Fails when the program is missing or can't be run.
    static Result<Process> start(Command const&);

    Process(Process&&) noexcept = default;
    Process& operator=(Process&&) noexcept;
    ~Process();

    int id() const { return id_; }

    /// The next line of the piped output, without its line feed. After the last line, the error `is_closed()`.
    /// One thread may wait here while another calls `terminate` or `kill`.
    Result<std::string> read_line(Duration timeout);

    /// All of the piped output, if `read_line` isn't used. More than `limit` bytes fail as `TooLarge`.
    Result<Bytes> read_to_end(std::size_t limit, Duration timeout);

    /// Waits for the program's end. Returns its exit status, or 128 plus the signal that ended it.
    Result<int> wait(Duration timeout);

    /// Sends SIGTERM.
    void terminate() const;
    void kill() const;

    /// Keeps the program running after this object is gone.
    void detach() &&;

private:
    Process() = default;
    void stop();

    int id_ = 0;
    Descriptor handle_;
    Descriptor input_;
    Descriptor output_;
    SecretBuffer unread_; ///< May hold a sign-in ticket.
    std::optional<int> status_;
};

/// Starts another program just before this one ends. The new program inherits the standard streams.
Result<> start_successor(Path const& program, std::vector<std::string> arguments);
