#pragma once

#include "system/descriptor.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/secret.h"

/// A program and how to start it. No shell ever sees the arguments.
struct Command {
    enum class Output { Inherited, Piped, Discarded };

    Path program; ///< A bare name is looked up in `PATH`.
    std::vector<std::string> arguments;
    Environment::Variables environment; ///< Beside our own, and winning over it.
    std::optional<std::string> input;   ///< A few bytes on its standard input, which then stays open. Else none.
    Output output = Output::Inherited;  ///< Its standard output.
    Output errors = Output::Inherited;  ///< Its standard error; `Piped` joins the output's pipe.
    std::optional<ByteView> input_file; ///< In the place of `input`: any number of bytes, and then the end.
};

/// A program that we started. Dropping it ends the program, unless it was detached.
class Process {
public:
    /// Fails when the program is missing or can't be run.
    static Result<Process> start(Command const&);

    Process(Process&&) noexcept = default;
    Process& operator=(Process&&) noexcept;
    ~Process();

    int id() const { return id_; }

    /// The next line of the piped output, without its line feed. `is_closed()` after the last one.
    /// One thread may wait here while another calls `terminate` or `kill`.
    Result<std::string> read_line(Duration timeout);

    /// All of the piped output, instead of its lines. More than `limit` bytes are `TooLarge`.
    Result<Bytes> read_to_end(std::size_t limit, Duration timeout);

    /// The exit status, or 128 plus the signal that ended it.
    Result<int> wait(Duration timeout);

    /// Asks it to end.
    void terminate() const;
    void kill() const;

    /// Lets it run on by itself.
    void detach() &&;

private:
    Process() = default;
    void stop();

    int id_ = 0;
    Descriptor handle_;
    Descriptor input_;
    Descriptor output_;
    SecretBuffer unread_; ///< A sign-in ticket may pass through here.
    std::optional<int> status_;
};

/// For a program that ends right afterwards: the new one takes over all three standard streams and is never waited for.
Result<> start_successor(Path const& program, std::vector<std::string> arguments);
