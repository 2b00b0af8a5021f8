#include "system/process.h"

#include <array>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

/// How long a program may take to end after SIGTERM before it is killed.
constexpr auto grace = 3s;

struct Pipe {
    Descriptor reader;
    Descriptor writer;
};

Result<Pipe> make_pipe()
{
    std::array<int, 2> ends{};
    if (pipe2(ends.data(), O_CLOEXEC) != 0)
        return fail(os_error(errno));
    return Pipe{Descriptor(ends[0]), Descriptor(ends[1])};
}

/// A pipe that is filled before the program starts, so that we never write to a program that has ended.
Result<Pipe> make_pipe_holding(std::string_view input)
{
    auto pipe = TRY(make_pipe());
    fcntl(pipe.writer.number(), F_SETFL, O_NONBLOCK);
    TRY(pipe.writer.write_all(as_bytes(input)));
    return pipe;
}

/// A file in memory, returned as a pipe without a writing end.
Result<Pipe> make_file_holding(ByteView input)
{
    auto file = TRY(Descriptor::adopt(memfd_create("input", MFD_CLOEXEC)));
    TRY(file.write_all(input));
    lseek(file.number(), 0, SEEK_SET);
    return Pipe{std::move(file)};
}

/// Redirects the standard streams of the new program.
class Redirections {
public:
    Redirections() { posix_spawn_file_actions_init(&actions_); }
    Redirections(Redirections const&) = delete;
    ~Redirections() { posix_spawn_file_actions_destroy(&actions_); }

    void connect(int stream, Command::Output to, Descriptor const& pipe_end)
    {
        if (to == Command::Output::Piped)
            posix_spawn_file_actions_adddup2(&actions_, pipe_end.number(), stream);
        else if (to == Command::Output::Discarded)
            posix_spawn_file_actions_addopen(&actions_, stream, "/dev/null", O_RDWR, 0);
    }

    /// Closes all other descriptors in the new program. Libraries open some without `O_CLOEXEC`.
    void close_all_others() { posix_spawn_file_actions_addclosefrom_np(&actions_, STDERR_FILENO + 1); }

    posix_spawn_file_actions_t const* get() const { return &actions_; }

private:
    posix_spawn_file_actions_t actions_;
};

std::vector<std::string> environment_with(Environment::Variables const& own)
{
    std::vector<std::string> entries;
    for (auto const& [name, value] : own)
        entries.push_back(name + "=" + value);
    for (auto** inherited = environ; *inherited; ++inherited)
        if (std::string_view const entry = *inherited; !own.contains(entry.substr(0, entry.find('='))))
            entries.emplace_back(entry);
    return entries;
}

std::vector<char*> pointers_to(std::vector<std::string>& texts)
{
    std::vector<char*> pointers;
    for (auto& text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}

/// Unlike a process id, the handle never refers to another process after the program's end.
void send_signal(Descriptor const& handle, int signal)
{
    syscall(SYS_pidfd_send_signal, handle.number(), signal, nullptr, 0);
}

int reap(int id)
{
    int status = 0;
    TEMP_FAILURE_RETRY(waitpid(id, &status, 0));
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

} // namespace

Result<Process> Process::start(Command const& command)
{
    using enum Command::Output;
    auto input = TRY(command.input_file ? make_file_holding(*command.input_file)
                                        : make_pipe_holding(command.input.value_or("")));
    auto output = TRY(make_pipe());
    Redirections redirections;
    redirections.connect(STDIN_FILENO, command.input || command.input_file ? Piped : Discarded, input.reader);
    redirections.connect(STDOUT_FILENO, command.output, output.writer);
    redirections.connect(STDERR_FILENO, command.errors, output.writer);
    redirections.close_all_others();

    auto arguments = command.arguments;
    arguments.insert(arguments.begin(), command.program);
    auto environment = environment_with(command.environment);

    Process process;
    if (auto const code = posix_spawnp(&process.id_, command.program.c_str(), redirections.get(), nullptr,
                                       pointers_to(arguments).data(), pointers_to(environment).data()))
        return fail(os_error(code));

    auto handle = Descriptor::adopt(static_cast<int>(syscall(SYS_pidfd_open, process.id_, 0)));
    if (!handle) {
        ::kill(process.id_, SIGKILL);
        reap(process.id_);
    }
    process.handle_ = TRY(handle);
    process.input_ = std::move(input.writer);
    process.output_ = std::move(output.reader);
    return process;
}

Process& Process::operator=(Process&& other) noexcept
{
    stop();
    id_ = other.id_;
    handle_ = std::move(other.handle_);
    input_ = std::move(other.input_);
    output_ = std::move(other.output_);
    unread_ = std::move(other.unread_);
    status_ = other.status_;
    return *this;
}

Process::~Process()
{
    stop();
}

void Process::stop()
{
    if (!handle_ || status_)
        return;
    terminate();
    if (!wait(grace)) {
        kill();
        reap(id_);
    }
}

Result<std::string> Process::read_line(Duration timeout)
{
    constexpr std::size_t piece_size = 4096;
    for (Deadline const deadline(timeout); as_text(unread_).find('\n') == std::string_view::npos;) {
        TRY(wait_until(output_, Readiness::Readable, deadline));
        SecretBuffer piece(piece_size);
        piece.resize(TRY(output_.read(piece)));
        if (piece.empty() && unread_.empty())
            return fail(Error::Kind::Closed, "the program closed its output");
        append(unread_, piece.empty() ? as_bytes("\n") : ByteView(piece));
    }
    std::string line(as_text(unread_).substr(0, as_text(unread_).find('\n')));
    unread_.erase(unread_.begin(), unread_.begin() + std::ssize(line) + 1);
    return line;
}

Result<Bytes> Process::read_to_end(std::size_t limit, Duration timeout)
{
    Bytes all;
    Bytes piece(65'536);
    for (Deadline const deadline(timeout); all.size() <= limit;) {
        TRY(wait_until(output_, Readiness::Readable, deadline));
        auto const count = TRY(output_.read(piece));
        if (count == 0)
            return all;
        append(all, ByteView(piece).first(count));
    }
    return fail(Error::Kind::TooLarge, "the program wrote more than it may");
}

Result<int> Process::wait(Duration timeout)
{
    if (!status_) {
        TRY(wait_until(handle_, Readiness::Readable, Deadline(timeout)));
        status_ = reap(id_);
    }
    return *status_;
}

void Process::terminate() const
{
    send_signal(handle_, SIGTERM);
}

void Process::kill() const
{
    send_signal(handle_, SIGKILL);
}

void Process::detach() &&
{
    handle_ = {};
    if (!status_)
        std::thread(reap, id_).detach();
}

Result<> start_successor(Path const& program, std::vector<std::string> arguments)
{
    arguments.insert(arguments.begin(), program);
    if (auto const code =
            posix_spawn(nullptr, program.c_str(), nullptr, nullptr, pointers_to(arguments).data(), environ))
        return fail(os_error(code));
    return {};
}
