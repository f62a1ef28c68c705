/*
 * Runs a Python script as a child process and talks to it through two pipes. The constructor
 * spawns it, starts a thread that gathers its output line by line, and waits for the line with the
 * port. Tell sends commands, while Lines and CountLines look at copies taken under the lock.
 */
#include "engine/testing/local_socket_server.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

LocalSocketServer::LocalSocketServer(int port) {
  int toServer[2], fromServer[2];
  // The child keeps only the copies that dup2 makes as its standard input and output.
  if (pipe2(toServer, O_CLOEXEC) != 0 || pipe2(fromServer, O_CLOEXEC) != 0) return;
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, toServer[0], STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&actions, fromServer[1], STDOUT_FILENO);
  std::string python = "/usr/bin/python3";
  std::string script = KEYFIELD_SOURCE "/engine/testing/socket_server.py";
  std::string portText = std::to_string(port);
  char* arguments[] = {python.data(), script.data(), portText.data(), nullptr};
  posix_spawn(&_process, python.c_str(), &actions, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&actions);
  close(toServer[0]);
  // With this copy open, the reader would never see the end of the output after the child's death.
  close(fromServer[1]);
  _in = toServer[1];
  _out = fromServer[0];
  _reader = std::thread([this] { Listen(); });

  // Waits at most 3000 times 10 ms, so about 30 seconds.
  for (int i = 0; i < 3000 && _port == 0; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // The prefix has 8 characters, so atoi starts right after the comma.
    for (const std::string& line : Lines())
      if (line.starts_with("[\"port\",")) _port = std::atoi(line.c_str() + 8);
  }
  EXPECT_NE(_port, 0) << "the socket server did not start";
}

void LocalSocketServer::Listen() {
  std::string text;
  char block[4096];
  ssize_t got;
  while ((got = read(_out, block, sizeof block)) > 0) {
    // An unfinished last line stays here until a later read completes it.
    text.append(block, static_cast<size_t>(got));
    std::lock_guard guard(_lock);
    for (size_t end; (end = text.find('\n')) != std::string::npos; text.erase(0, end + 1))
      _lines.push_back(text.substr(0, end));
  }
}

std::string LocalSocketServer::Address() const {
  return "http://127.0.0.1:" + std::to_string(_port) + "/socket.io/";
}

void LocalSocketServer::Tell(const std::string& command) {
  std::string line = command + "\n";
  EXPECT_EQ(write(_in, line.data(), line.size()), static_cast<ssize_t>(line.size()));
}

std::vector<std::string> LocalSocketServer::Lines() const {
  std::lock_guard guard(_lock);
  return _lines;
}

int LocalSocketServer::CountLines(std::string_view part) const {
  std::vector<std::string> lines = Lines();
  return static_cast<int>(std::ranges::count_if(
      lines, [&](const std::string& line) { return line.find(part) != std::string::npos; }));
}

void LocalSocketServer::Stop() {
  // The kill comes before the join, because the reader ends only when the child's side of the pipe
  // is closed. A second call finds nothing left to do.
  if (_process > 0) {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
    _process = 0;
  }
  if (_reader.joinable()) _reader.join();
  if (_in >= 0) close(_in);
  if (_out >= 0) close(_out);
  _in = _out = -1;
}
