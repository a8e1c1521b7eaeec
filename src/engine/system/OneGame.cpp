#include "engine/system/OneGame.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/draw/Renderer.h"
#include "engine/system/Program.h"

namespace OneGame {

namespace {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

constexpr milliseconds longestWait(5000);  // For a game that is busy, or on its way out.
constexpr milliseconds pause(50);
constexpr std::size_t longestLink = 4096;

// A file of the system, closed with its owner.
class Handle {
public:
    explicit Handle(int number = -1) : number_(number) {}
    Handle(Handle&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
    Handle& operator=(Handle&& other) noexcept {
        std::swap(number_, other.number_);
        return *this;
    }
    ~Handle() {
        if (number_ >= 0) close(number_);
    }
    explicit operator bool() const { return number_ >= 0; }
    int operator*() const { return number_; }

private:
    int number_;
};

std::filesystem::path home;
Handle lock, door;

// Whether another game has the folder. The system frees it when that one ends, however it ends. A folder that
// can't be locked is taken as it is; whether it can be written shows when something is.
bool IsTaken() {
    std::error_code ignored;
    std::filesystem::create_directories(home, ignored);
    lock = Handle(open((home / "game.lock").c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0600));
    return lock && flock(*lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

// Where the games of this folder meet. The name of a socket may have no more than a hundred letters, so the
// folder goes by its number.
class Address {
public:
    Address() : folder_(open(home.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {
        const std::string path = fmt::format("/proc/self/fd/{}/game.door", *folder_);
        std::memcpy(socket_.sun_path, path.c_str(), path.size() + 1);
    }
    const char* Path() const { return socket_.sun_path; }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&socket_); }
    static constexpr socklen_t size = sizeof(sockaddr_un);

private:
    Handle folder_;
    sockaddr_un socket_{.sun_family = AF_UNIX, .sun_path = {}};
};

Handle NewSocket() { return Handle(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)); }

// Only this player may call. Where a folder can't hold such a door, the next start says that the game runs.
void OpenDoor() {
    const Address address;
    unlink(address.Path());  // A killed game has left it.
    door = NewSocket();
    fchmod(*door, 0600);
    if (bind(*door, address.Get(), Address::size) != 0 || listen(*door, 4) != 0) door = Handle();
}

// Whoever deletes the folder of a running game takes the lock along.
bool HasLostLock() {
    struct stat file {};
    return lock && fstat(*lock, &file) == 0 && file.st_nlink == 0;
}

bool HasWord(const Handle& socket, milliseconds wait) {
    pollfd one{*socket, POLLIN, 0};
    return poll(&one, 1, int(std::max(wait, milliseconds(0)).count())) > 0;
}

// Whether the other game has answered.
bool Call(const std::string& link, steady_clock::time_point end) {
    const Address address;
    const Handle other = NewSocket();
    if (connect(*other, address.Get(), Address::size) != 0) return false;
    // The last letter, which is none, tells an empty link from a caller who has gone.
    if (send(*other, link.c_str(), link.size() + 1, MSG_NOSIGNAL) < 0) return false;
    char answer = 0;
    return HasWord(other, std::chrono::duration_cast<milliseconds>(end - steady_clock::now())) &&
           recv(*other, &answer, 1, 0) == 1;
}

}  // namespace

bool Begin(const std::filesystem::path& folder, bool hasWindow, const std::string& link) {
    home = folder;
    const auto end = steady_clock::now() + longestWait;
    while (IsTaken()) {
        if (hasWindow && Call(link, end)) return false;
        if (steady_clock::now() >= end)
            throw std::runtime_error(fmt::format("{}: another game is running there{}", folder.string(),
                                                 hasWindow ? " and doesn't answer" : ""));
        std::this_thread::sleep_for(pause);
    }
    if (hasWindow) OpenDoor();
    return true;
}

void End() {
    if (door) unlink(Address().Path());
    door = Handle();
    lock = Handle();
}

void Update() {
    if (HasLostLock() && !IsTaken()) OpenDoor();
    if (!door) return;
    const Handle caller(accept4(*door, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    if (!caller || !HasWord(caller, pause)) return;
    std::array<char, longestLink> link{};
    if (recv(*caller, link.data(), link.size() - 1, 0) <= 0) return;
    Renderer::RaiseWindow();
    if (link.front()) Program::LinkOpened()(link.data());
    send(*caller, "", 1, MSG_NOSIGNAL);
}

}  // namespace OneGame
