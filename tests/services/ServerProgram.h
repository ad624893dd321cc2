/*
 * Runs the serve program from the test's own folder with port 0, so that the system picks a free
 * port, and learns the address from what the program prints. The constructor waits for that
 * output.
 */
#pragma once
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <string>

/// The server as a program of its own, which can be killed.
class ServerProgram {
public:
  explicit ServerProgram(const std::string& data) {
    auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "serve";
    std::string path = program.string();
    const char* arguments[] = {path.c_str(), "--data", data.c_str(), "--host", "127.0.0.1", "--port", "0", nullptr};
    int output[2];
    EXPECT_EQ(pipe(output), 0);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output[1], 1);
    posix_spawn_file_actions_addclose(&actions, output[0]);
    EXPECT_EQ(posix_spawn(&_process, path.c_str(), &actions, nullptr, const_cast<char**>(arguments), environ), 0);
    posix_spawn_file_actions_destroy(&actions);
    // If this end stayed open here, read would wait for ever for a server that died without a
    // word.
    close(output[1]);
    char text[4096] = {};
    EXPECT_GT(read(output[0], text, sizeof text - 1), 0);
    close(output[0]);
    std::string line = text;
    size_t begin = line.find("http");
    _address = line.substr(begin, line.find(',') - begin);
  }
  ~ServerProgram() { End(SIGTERM); }

  void End(int signal) {
    if (_process == 0) return;
    kill(_process, signal);
    // Waits until the process is gone, so that the next one does not meet it on the same files.
    waitpid(_process, nullptr, 0);
    _process = 0;
  }
  const std::string& Address() const { return _address; }

private:
  pid_t _process = 0;
  std::string _address;
};
