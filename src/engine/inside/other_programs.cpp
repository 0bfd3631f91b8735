#include "engine/inside/other_programs.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>

#include "engine/log.h"

extern char** environ;

namespace engine {

bool openWithSystem(const std::string& what) {
  char opener[] = "xdg-open";
  std::string argument = what;
  char* arguments[] = {opener, argument.data(), nullptr};
  pid_t child = 0;
  if (const int fault = posix_spawnp(&child, opener, nullptr, nullptr, arguments, environ); fault != 0) {
    log().error("cannot start xdg-open (package xdg-utils): " + std::string(std::strerror(fault)));
    return false;
  }
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

std::string outputOf(std::vector<std::string> command) {
  std::vector<char*> arguments;
  for (auto& word : command) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  int ends[2];
  if (pipe(ends) != 0) return {};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
  posix_spawn_file_actions_addclose(&actions, ends[0]);
  pid_t child = 0;
  const int fault = posix_spawnp(&child, arguments[0], &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);
  std::string printed;
  char part[256];
  if (fault == 0)
    for (ssize_t size; (size = read(ends[0], part, sizeof part)) > 0;) printed.append(part, size_t(size));
  close(ends[0]);
  int status = 0;
  if (fault != 0 || waitpid(child, &status, 0) != child || status != 0) {
    log().error("cannot run " + command[0]);
    return {};
  }
  if (printed.ends_with('\n')) printed.pop_back();
  return printed;
}

}  // namespace engine
