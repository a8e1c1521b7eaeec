#include <fmt/format.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <string>
#include <string_view>
#include <system_error>
#include <thread>
#include <vector>

// With "--each NAME" all tests run that match, each in a process of its own and several side by side. Those
// begin as copies of this one: with the sanitizers a program takes longer to start than most tests to run.
// Otherwise the usual options hold, such as "--gtest_filter".

namespace {

constexpr unsigned longest = 900;  // Seconds for one test.

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point begin) {
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

// How long each took the last time. Who begins with the long ones doesn't wait for one of them in the end.
class Times {
public:
    Times() {
        std::ifstream file(file_);
        for (std::string test; file >> test;) file >> seconds_[test];
    }
    ~Times() {
        std::ofstream file(file_);
        for (const auto& [test, seconds] : seconds_) file << test << ' ' << seconds << '\n';
    }
    void Note(const std::string& test, double seconds) { seconds_[test] = seconds; }
    double Of(const std::string& test) const {
        const auto known = seconds_.find(test);
        return known == seconds_.end() ? longest : known->second;
    }

private:
    static constexpr const char* file_ = "build/test_times";
    std::map<std::string, double> seconds_;
};

// Where it stands, from this folder on: "shop/GiftsTest.cpp". Before that comes the clone that compiled it.
std::string FileOf(const testing::TestInfo& test) {
    constexpr std::string_view here = "/tests/";
    const std::string file = test.file();
    return file.substr(file.rfind(here) + here.size());
}

std::vector<std::string> TestsLike(const std::string& pattern) {
    const std::regex wanted(pattern);
    std::vector<std::string> tests;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            const testing::TestInfo& test = *suite.GetTestInfo(j);
            const std::string name = fmt::format("{}.{}", suite.name(), test.name());
            if (std::regex_search(name, wanted) || std::regex_search(FileOf(test), wanted))
                tests.push_back(name);
        }
    }
    return tests;
}

// Where the tests of one run put their files. Each has a folder of its own: what a killed one has left, maybe
// another user's, would get into the way of the next with the same number.
class Folders {
public:
    Folders() {
        std::string name = std::filesystem::temp_directory_path() / "tests-XXXXXX";
        if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
        all_ = name;
    }
    ~Folders() { Remove(all_); }
    // For this process, and those that it starts.
    void Enter() const {
        const std::filesystem::path own = all_ / std::to_string(getpid());
        std::filesystem::create_directory(own);
        setenv("TMPDIR", own.c_str(), 1);
    }
    void Leave(pid_t process) const { Remove(all_ / std::to_string(process)); }

private:
    static void Remove(const std::filesystem::path& folder) {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    std::filesystem::path all_;
};

class Runner {
public:
    // Whether all have passed.
    bool Run(std::vector<std::string> tests) {
        const auto begin = Clock::now();
        std::ranges::sort(tests, std::greater(), [&](const auto& test) { return times_.Of(test); });
        const std::size_t sideBySide = std::max(std::thread::hardware_concurrency(), 1u);
        for (const std::string& test : tests) {
            if (running_.size() >= sideBySide) AwaitOne(tests.size());
            Start(test);
        }
        while (!running_.empty()) AwaitOne(tests.size());
        fmt::print("{} tests in {:.0f} seconds, {} failed\n", tests.size(), SecondsSince(begin),
                   failed_.size());
        for (const std::string& test : failed_) fmt::print("    {}\n", test);
        return failed_.empty();
    }

private:
    struct Running {
        std::string test;
        std::FILE* words;
        Clock::time_point begin;
    };

    void Start(const std::string& test) {
        std::FILE* words = std::tmpfile();
        std::fflush(nullptr);
        const pid_t process = fork();
        if (process < 0) throw std::system_error(errno, std::generic_category(), test);
        if (process == 0) {
            dup2(fileno(words), STDOUT_FILENO);
            dup2(fileno(words), STDERR_FILENO);
            alarm(longest);
            folders_.Enter();
            GTEST_FLAG_SET(filter, test);
            std::exit(RUN_ALL_TESTS());
        }
        running_[process] = {test, words, Clock::now()};
    }

    void AwaitOne(std::size_t all) {
        int status = 0;
        const auto ended = running_.extract(wait(&status));
        if (ended.empty()) return;
        folders_.Leave(ended.key());
        const auto& [test, words, begin] = ended.mapped();
        times_.Note(test, SecondsSince(begin));
        ++ended_;
        if (isatty(STDOUT_FILENO)) fmt::print("\r{} of {} ", ended_, all);
        if (status != 0) {
            failed_.push_back(test);
            fmt::print("\n---- {} failed after {:.1f} seconds{}\n", test, times_.Of(test),
                       WIFSIGNALED(status) ? fmt::format(": {}", strsignal(WTERMSIG(status))) : "");
            std::rewind(words);
            for (int letter; (letter = std::getc(words)) != EOF;) std::putchar(letter);
        }
        std::fclose(words);
        std::fflush(stdout);
    }

    const Folders folders_;
    Times times_;
    std::map<pid_t, Running> running_;
    std::vector<std::string> failed_;
    std::size_t ended_ = 0;
};

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleMock(&count, words);
    if (count < 2 || std::string(words[1]) != "--each") return RUN_ALL_TESTS();
    const auto tests = TestsLike(count > 2 ? words[2] : "");
    if (tests.empty()) fmt::print("There is no such test.\n");
    return !tests.empty() && Runner().Run(tests) ? 0 : 1;
}
