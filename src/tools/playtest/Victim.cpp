/*
 * Runs the game in a child process that may be killed at any moment, and lets the parent learn
 * from outside what the player held. The parent's constructor puts the orders into environment
 * variables and starts its own program again; there FindOrders turns them back into orders, and
 * Play runs the game on them. The two processes share a folder with a mapped pulse file, which
 * holds the frame count and the date, and a notes file with one line for each event. In the child,
 * Witness writes the notes after frames and before saves of the player; in the parent, ReadNotes
 * parses them.
 */
#include "tools/playtest/Victim.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "app/flow/BattleFlow.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Calendar.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Numbers.h"
#include "engine/data/Files.h"
#include "engine/net/HttpRequest.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "tools/driver/Driver.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr double glanceSeconds = 0.5;  // for which a player sees something before it counts as shown

std::string PulseFile(const std::string& folder) { return folder + "/pulse"; }
std::string NotesFile(const std::string& folder) { return folder + "/notes"; }

// Called by both processes on the same file. Whoever comes second sets the size it already has,
// which leaves its contents alone, and MAP_SHARED lets one process see what the other stores.
Victim::Pulse* FeelPulse(const std::string& folder) {
  const int file = open(PulseFile(folder).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0 || ftruncate(file, sizeof(Victim::Pulse)) != 0) throw std::runtime_error("no pulse in " + folder);
  void* memory = mmap(nullptr, sizeof(Victim::Pulse), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
  // The mapping outlives the descriptor.
  close(file);
  return static_cast<Victim::Pulse*>(memory);
}

/// Tells of each save of the player before it is written.
class TellingSerializer : public ISerializer {
public:
  TellingSerializer(Ref<ISerializer> serializer, std::function<void()> tell)
      : _serializer(std::move(serializer)), _tell(std::move(tell)) {}

  std::string Serialize(Object& record) const override {
    // Records of other types pass through untold. The telling comes before the bytes are made, so
    // the note is there before this save can reach the device.
    if (dynamic_cast<RepositoryStoreLocal*>(&record)) _tell();
    return _serializer->Serialize(record);
  }
  void Deserialize(Object& record, std::string_view bytes) const override { _serializer->Deserialize(record, bytes); }

private:
  Ref<ISerializer> _serializer;
  std::function<void()> _tell;
};

/// Looks at the game after each frame, and before each save.
class Witness {
public:
  explicit Witness(const std::string& folder)
      : _pulse(*FeelPulse(folder)), _file(open(NotesFile(folder).c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600)) {}

  void Look(Driver& game) {
    // Before the early return below, so that the pulse goes on even while nobody is logged in.
    _pulse.Date = Calendar::UtcNow().Ticks();
    ++_pulse.Frames;
    for (auto& error : game.TakeErrors()) Write(Victim::News::Error, error);
    // Once wrapped, the two are equal and nothing happens. Should the game set another serializer
    // later, that one is wrapped in its turn.
    if (SaveDataManager::Serializer() != _serializer) {  // the game sets its own at the start
      _serializer = New<TellingSerializer>(SaveDataManager::Serializer(), [this] { HearSave(); });
      SaveDataManager::SetSerializer(_serializer);
    }

    Holdings now = Holdings::Now().WithoutSmallChange();
    if (now.IsEmpty()) return;
    // A save in mid-frame is whole if it equals what the last frame or this one ended with. With A
    // at the last end and C now, a saved A or C passes, while a saved B is an error. Before the
    // game has come home nothing is judged.
    for (auto& saved : _saved) {
      if (_isHome && saved != _last && saved != now)
        Write(Victim::News::Error, "a kill would have left a part of what was under way: " + saved.Against(now));
    }
    _saved.clear();
    // The first holdings count as a login, later ones as a change. Either way the wait until they
    // count as shown begins anew.
    if (now != _last) {
      Write(_last.IsEmpty() ? Victim::News::LoggedIn : Victim::News::Changed, now.Write());
      _last = std::move(now);
      _isShown = false;
      _since = Time::Now(Clock::Real);
    }
    // Blocked input or an open connection starts the wait again. If holdings change at 10.0 s and
    // the connection ends at 10.3 s, the note comes at about 10.8 s.
    if (InputBlockController::IsBlocking() || ConnectingCounter::ConnectCount() > 0) _since = Time::Now(Clock::Real);
    if (!_isShown && Time::Now(Clock::Real) - _since >= glanceSeconds) {
      Write(Victim::News::Shown, "");
      _isShown = true;
    }
  }

  void ComeHome() {
    Write(Victim::News::Home, "");
    _isHome = true;
  }

  /// In one call to the system, so that a kill leaves whole lines.
  void Write(Victim::News news, std::string text) {
    // A line break ends a note for ReadNotes, so the text itself may hold none.
    std::ranges::replace(text, '\n', ' ');
    const std::string line = char(news) + text + "\n";
    if (write(_file, line.data(), line.size()) != ssize_t(line.size())) throw std::runtime_error("no room for notes");
  }

private:
  /// A kill may well come in the rest of the frame, and then the device has what no frame has ended with. Whether that
  /// is whole, the frames tell that do end.
  void HearSave() {
    // Until a frame has ended with holdings there is nothing to measure a save against.
    if (_last.IsEmpty()) return;
    _saved.push_back(Holdings::Now().WithoutSmallChange());
    // A save that equals the last frame's end tells the parent nothing new, so it gets no note.
    if (_saved.back() != _last) Write(Victim::News::Saved, _saved.back().Write());
  }

  Victim::Pulse& _pulse;
  int _file;
  Ref<ISerializer> _serializer;
  Holdings _last;
  std::vector<Holdings> _saved;  // since then
  bool _isHome = false, _isShown = false;
  double _since = 0;
};

/// Something new for the mailbox, from the server's operator. Within the game's own server there is none.
Task<> SendGiftAsync(Victim::Orders orders) {
  if (orders.Server.empty()) co_return;
  auto text = [](DateTime date) { return date.ToText("yyyy/MM/dd HH:mm:ss"); };
  // The seed names both the path and the gift, so the same seed writes to the same place again.
  // The gift is valid for one day from the date of the orders.
  const std::string id = std::to_string(orders.Seed);
  co_await HttpRequest{.Url = orders.Server + "/db/1/gift_all/" + id + ".json",
                       .Method = "PUT",
                       .Headers = {{"Authorization", std::string("Bearer ") + Victim::OperatorKey}},
                       .Body = R"({"En":"For you!","RewardItems":[{"ItemType":"Gem","Count":300}],"GiftId":")" + id +
                               R"(","StartDate":")" + text(orders.Date) + R"(","EndDate":")" +
                               text(orders.Date + TimeSpan::FromDays(1)) + "\"}"}
      .SendAsync();
}
}  // namespace

// ---- In the victim's process

std::optional<Victim::Orders> Victim::FindOrders() {
  auto read = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value ? value : "");
  };
  // The folder alone decides whether this process is a victim.
  if (read("VICTIM_FOLDER").empty()) return std::nullopt;
  return Orders{read("VICTIM_FOLDER"), read("VICTIM_SERVER"), ParseInt32(read("VICTIM_SEED")).value(),
                DateTime::FromTicks(ParseInt64(read("VICTIM_DATE")).value(), DateKind::Utc)};
}

int Victim::Play(const Orders& orders) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody else would end it
  // Declared before the game, so that it is destroyed after it: the serializer and the frame
  // subscription both call into it.
  Witness witness(orders.Folder);
  Subscription looking;
  Driver game({.Start =
                   [&](Driver& game) {
                     // Subscribed before the save is set up, so that the login is witnessed too.
                     looking = EveryFrameEnd().Subscribe([&] { witness.Look(game); });
                     Starts::LateGame(game);
                   },
               .Seed = orders.Seed,
               .Server = orders.Server,
               .Home = orders.Folder + "/home",
               .Date = orders.Date});
  TestPlayer player(game);
  LearnToSpend(player);
  player.Wake();
  player.Shuffle();
  // Each time the condition is asked, the player first dismisses what is in the way; otherwise the
  // battle might not be reached.
  game.WaitUntil([&] {
    player.Acknowledge();
    return BattleFlow::Current() != nullptr;
  });
  // From here on a half-done save is an error. The gift is sent only afterwards, so that it
  // arrives under this stricter rule.
  witness.ComeHome();
  SendGiftAsync(orders).Forget();
  player.Play(INFINITY, [] {});
  return 0;
}

// ---- In its killer's

Victim::Victim(const Orders& orders) : _notes(NotesFile(orders.Folder)), _pulse(FeelPulse(orders.Folder)) {
  // Witness appends to its notes and the pulse file outlasts its process, so both still hold what
  // an earlier victim left. This has to happen before the new one starts, or its own first notes
  // would be lost.
  std::filesystem::remove(_notes);
  _pulse->Frames = 0;
  // These change the parent's own environment, which the child inherits through environ.
  // FindOrders would find them in this process too from now on.
  setenv("VICTIM_FOLDER", orders.Folder.c_str(), 1);
  setenv("VICTIM_SERVER", orders.Server.c_str(), 1);
  setenv("VICTIM_SEED", std::to_string(orders.Seed).c_str(), 1);
  setenv("VICTIM_DATE", std::to_string(orders.Date.Ticks()).c_str(), 1);
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
  const char* arguments[] = {program.c_str(), "--kills", "1", nullptr};
  posix_spawn_file_actions_t output;
  posix_spawn_file_actions_init(&output);
  // Standard output goes to the log first, and then standard error is made a copy of it. The other
  // way round, errors would go where the parent's output goes.
  posix_spawn_file_actions_addopen(&output, 1, (orders.Folder + "/log").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  posix_spawn_file_actions_adddup2(&output, 1, 2);
  // The error is returned, not left in errno.
  const int error = posix_spawn(&_process, program.c_str(), &output, nullptr, const_cast<char**>(arguments), environ);
  posix_spawn_file_actions_destroy(&output);
  if (error != 0) throw std::runtime_error("the game's process can't be started");
}

Victim::~Victim() {
  Kill();
  munmap(_pulse, sizeof(Pulse));
}

bool Victim::IsAlive() {
  // Zero means that it still runs; its number or -1 means that it is gone. The number is then
  // forgotten, since the system may give it to another process, which Kill would hit.
  if (_process >= 0 && waitpid(_process, nullptr, WNOHANG) != 0) _process = -1;
  return _process >= 0;
}

void Victim::Kill() {
  if (_process < 0) return;
  kill(_process, SIGKILL);
  // Waits for the end, so that the victim writes nothing more once this returns and leaves no
  // zombie behind.
  waitpid(_process, nullptr, 0);
  _process = -1;
}

std::vector<Victim::Note> Victim::ReadNotes() const {
  std::vector<Note> notes;
  const std::string text = Files::Read(_notes).value_or("");
  // Only what a line break ends is taken, so a tail that was cut off is left out. "Lab\nS\nCx"
  // gives two notes: LoggedIn with "ab" and Shown with an empty text.
  for (size_t start = 0, end; (end = text.find('\n', start)) != text.npos; start = end + 1)
    notes.push_back({News(text[start]), text.substr(start + 1, end - start - 1)});
  return notes;
}
