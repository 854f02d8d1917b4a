// Runs a program, as a rule the client, with a local world of its own:
//
//   local-world PROGRAM [ARGUMENTS]
//
// The world ends with the program, however that ends, and the program with the world.
#include <fcntl.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <fstream>
#include <iostream>
#include <random>

#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "world/LocalWorld.h"
#include "world/Pace.h"

namespace {

/// Who tries the client sees things finish.
constexpr double kPace = 0.1;

/// What a world leaves behind: what it heard and said, and its ports, so that the client finds it
/// where it was. One that runs beside another has a folder of its own, but the players are the
/// same: by what all worlds share, each of them is let into any.
class WorldFolder {
 public:
  explicit WorldFolder(std::filesystem::path data) : data_(std::move(data)) {
    for (int number = 1; !Take(Folder(number)); ++number) continue;
  }
  ~WorldFolder() { close(log_); }

  std::filesystem::path File(const char* name) const { return path_ / name; }
  std::filesystem::path SharedFile(const char* name) const { return Folder(1) / name; }
  /// Of all worlds.
  std::string ReadAll(const char* name) const {
    std::string all;
    for (int number = 1; std::filesystem::exists(Folder(number)); ++number) {
      all += Files::Read(Folder(number) / name).value_or("");
    }
    return all;
  }

  /// Any thread may log.
  void Log(const std::string& text) const {
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start_;
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%9.3f ", time.count());
    const std::string line = seconds + text + "\n";
    if (write(log_, line.data(), line.size()) < 0) return;  // a full disk stops nobody
  }

 private:
  std::filesystem::path Folder(int number) const {
    return data_ / ("world" + std::to_string(number));
  }
  bool Take(const std::filesystem::path& path) {
    std::filesystem::create_directories(path);
    log_ = open((path / "log.txt").c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (log_ >= 0 && flock(log_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
      close(log_);
      return false;
    }
    if (log_ < 0 || ftruncate(log_, 0) != 0) {
      throw std::runtime_error(path.string() + ": " + std::strerror(errno));
    }
    path_ = path;
    return true;
  }

  const std::filesystem::path data_;
  std::filesystem::path path_;
  int log_ = -1;
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};

/// The same in every run.
std::string Secret(const std::filesystem::path& file) {
  std::string secret = Files::Read(file).value_or("");
  if (!secret.empty()) return secret;
  std::random_device random;
  for (int i = 0; i < 32; ++i) secret += char('a' + (random() & 15));
  Files::Write(file, secret);
  return secret;
}

std::unique_ptr<LocalWorld> Start(LocalWorld::Settings settings, const WorldFolder& folder) {
  LocalWorld::Ports& ports = settings.ports;
  settings.secret = Secret(folder.SharedFile("secret"));
  std::ifstream(folder.File("ports")) >> ports.game >> ports.chat >> ports.web;
  std::unique_ptr<LocalWorld> world;
  try {
    world = std::make_unique<LocalWorld>(settings);
  } catch (const std::runtime_error&) {  // somebody else may have the ports by now
    ports = {};
    world = std::make_unique<LocalWorld>(settings);
  }
  ports = world->UsedPorts();
  std::ofstream(folder.File("ports")) << ports.game << " " << ports.chat << " " << ports.web;
  Files::Write(folder.File("certificate.pem"), world->certificate->certificate);
  Files::Write(folder.SharedFile("roots.pem"), folder.ReadAll("certificate.pem"));
  return world;
}

/// The environment, with settings that it does not have already.
std::vector<std::string> Environment(std::map<std::string, std::string> settings) {
  std::vector<std::string> all;
  for (char** variable = environ; *variable; ++variable) all.push_back(*variable);
  for (const auto& [name, value] : settings) {
    const std::string variable = "VESHMOOR_" + name;
    if (!std::getenv(variable.c_str())) all.push_back(variable + "=" + value);
  }
  return all;
}

/// Gives the program's exit code, as a shell would.
int Run(char** command, std::vector<std::string> environment) {
  std::vector<char*> variables;
  for (std::string& variable : environment) variables.push_back(variable.data());
  variables.push_back(nullptr);
  const pid_t self = getpid();
  const pid_t program = fork();
  if (program == 0) {  // where nothing but system calls is safe
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (getppid() == self) execve(command[0], command, variables.data());
    _exit(127);
  }
  if (program < 0) throw std::runtime_error(std::strerror(errno));
  std::signal(SIGINT, SIG_IGN);  // the terminal tells the program too, which decides
  int status = 0;
  while (waitpid(program, &status, 0) < 0 && errno == EINTR) continue;
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

bool Has(const std::string& option, char** arguments) {
  while (*arguments && *arguments != option) ++arguments;
  return *arguments;
}

std::string ValueOf(const std::string& option, char** arguments, const std::string& otherwise) {
  for (; *arguments; ++arguments) {
    if (*arguments == option && arguments[1]) return arguments[1];
  }
  return otherwise;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "Usage: local-world PROGRAM [ARGUMENTS]\n";
    return 2;
  }
  char** command = arguments + 1;
  const std::filesystem::path content = ValueOf("--content", command, "content");
  if (!std::filesystem::is_directory(content / "world")) return Run(command, Environment({}));
  try {
    const WorldFolder folder(ValueOf("--data", command, Folders::OwnData()));
    Pace::factor = kPace;
    const auto world = Start(
        {.content = content, .log = [&](const std::string& line) { folder.Log(line); }}, folder);
    world->isNewToPlayers = Has("--new-player", command);
    if (Has("--two-worlds", command)) {
      world->authentication.AddWorld("Second world", world->game.Url() + "/second");
    }
    std::map<std::string, std::string> settings = world->ClientSettings();
    settings["trustedRoots"] = std::filesystem::absolute(folder.SharedFile("roots.pem"));
    return Run(command, Environment(std::move(settings)));
  } catch (const std::exception& error) {
    std::cerr << "The local world does not start: " << error.what() << "\n";
    return EXIT_FAILURE;
  }
}
