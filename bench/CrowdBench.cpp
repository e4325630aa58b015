// Load test of the backend: thousands of clients log in within seconds and stay in the menu, then a few more must still
// get in. Each sends the game's real requests at the real rate, over TLS and from its own address. Arguments: number of
// players, seconds for their logins.
//
//     build/release/heist_bench --benchmark_filter='CrowdOfPlayers/5000/60'

#include "bench/ServiceData.h"
#include "bench/ServiceProcess.h"
#include "engine/web/WebRequest.h"
#include "tests/support/TestBackend.h"

#include <benchmark/benchmark.h>
#include <gnutls/gnutls.h>

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <iterator>
#include <thread>
#include <utility>

namespace
{

// A request of the game. An '@' in the body is replaced by the player's device name when the
// request is written.
struct Question
{
	const char* Path;
	const char* Body = nullptr; // nullptr for a GET request
};

// Requests from the start of the game to the menu.
constexpr Question START[] = {
    {"build/104"},
    {"ostrane/call/LoginWithCustomID",
     R"({"CustomId":"@","InfoRequestParameters":{"GetUserAccountInfo":true,"GetUserVirtualCurrency":true,)"
     R"("GetUserData":true,"GetUserReadOnlyData":true,"GetTitleData":true,"TitleDataKeys":["BasicData","InitialData"]}})"},
    {"ostrane/call/GetPlayerCombinedInfo",
     R"({"InfoRequestParameters":{"GetUserAccountInfo":true,"GetUserInventory":true,"GetUserVirtualCurrency":true,)"
     R"("GetUserData":true,"GetUserReadOnlyData":true,"GetTitleData":true,"GetPlayerProfile":true,)"
     R"("GetPlayerStatistics":true}})"},
    {"ostrane/region"},
    {"ostrane/call/WritePlayerEvent", R"({"EventName":"player_device","Body":{"OS":"Linux","BuildVersion":104}})"},
    {"ostrane/call/UpdateUserData", R"({"Data":{"LastloginData":"@"},"Permission":"Private"})"},
    {"ostrane/call/GetCatalogItems", R"({"CatalogVersion":"Tokens"})"},
    {"ostrane/call/GetCatalogItems", R"({"CatalogVersion":"Weapons"})"},
    {"ostrane/call/GetCatalogItems", R"({"CatalogVersion":"Armors"})"},
    {"ostrane/call/GetCatalogItems", R"({"CatalogVersion":"Shop"})"},
    {"ostrane/call/GetCatalogItems", R"({"CatalogVersion":"Abilities"})"},
    {"ostrane/call/GetStoreItems", R"({"CatalogVersion":"Shop","StoreId":"NormalSafes"})"},
    {"ostrane/call/GetStoreItems", R"({"CatalogVersion":"Shop","StoreId":"GoldShop"})"},
    {"ostrane/call/GetStoreItems", R"({"CatalogVersion":"Shop","StoreId":"CashShop"})"},
    {"ostrane/call/ExecuteCloudScript", R"({"FunctionName":"GetLoginData","FunctionParameter":{}})"},
    {"ostrane/call/ExecuteCloudScript", R"({"FunctionName":"GetAppMigrationStatus"})"},
    {"ostrane/call/GetTime", "{}"},
    {"ostrane/call/GetPlayerStatisticVersions", R"({"StatisticName":"ElitePoints"})"},
    {"ostrane/call/GetLeaderboard", R"({"StatisticName":"WeekCasualVictories","MaxResultsCount":1})"},
    {"ostrane/call/GetLeaderboardAroundPlayer", R"({"StatisticName":"ElitePoints","MaxResultsCount":1,"Version":12})"},
    {"ostrane/call/GetLeaderboardAroundPlayer", R"({"StatisticName":"ElitePoints","MaxResultsCount":1,"Version":11})"},
    {"ostrane/call/GetFriendsList", "{}"},
    {"ostrane/call/WritePlayerEvent", R"({"EventName":"loading_time","Body":{"LoadingTime":0.8,"BuildVersion":104}})"},
    {"ostrane/call/GetFriendsList", "{}"},
    {"ostrane/call/GetFriendsList", "{}"},
};
// Requests 0 to 2 of START wait until all before them are answered. Request 3 may be sent while 2
// is still open.
constexpr std::size_t FIRST_SIDE_BY_SIDE = 2; // in parallel once the login has succeeded
// Requests that the menu repeats.
constexpr Question MENU[] = {
    {"ostrane/call/GetFriendLeaderboard", R"({"StatisticName":"LastOnlineMMDDHHSS","MaxResultsCount":100})"},
    {"ostrane/call/GetSharedGroupData", R"({"SharedGroupId":"FriendRequests","GetMembers":false})"},
};
// Per player, so 5,000 players in the menu send 2,000 requests a second.
constexpr double SECONDS_BETWEEN = 2.5;

// Timeouts in seconds, the same as in the game.
constexpr double PATIENCE = 15.0;
constexpr double PATIENCE_AT_THE_START = 180.0;
constexpr double PAUSE = 0.5; // before a lost request is sent again

constexpr int ACCOUNTS = 500; // shared by all players
constexpr int MAX_PER_PROCESS = 2'500;
constexpr std::size_t NEWCOMERS = 20; // per process
constexpr double TIME_FOR_NEWCOMERS = 20.0;

double Now()
{
	// The steady clock has the same origin in all processes of the machine, so forked ones can be
	// given points in time.
	return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// One TLS connection of a player, with at most one request on it. It goes from Free to Asking to
// Answered, and back to Free once Crowd has read the answer. If the connection breaks or the time
// runs out while asking, it becomes Lost and Crowd sends the same request again. The socket is
// kept between requests and opened when there is none. epoll holds the address of the Line, so it
// must not be moved while it has a socket.
class Line
{
public:
	enum class State
	{
		Free,
		Asking,
		Answered,
		Lost
	};

	State Is = State::Free;
	double Since = 0.0; // time of the last change
	std::size_t Player = 0;
	const Question* Asked = nullptr;
	std::string Answer;

	void Become(State inState)
	{
		Is = inState;
		Since = Now();
	}
	void Ask(int inWaits, const sockaddr_in& inFrom, int inPort, std::string inRequest)
	{
		m_Request = std::move(inRequest);
		Answer.clear();
		Become(State::Asking);
		if (m_Socket < 0)
		{
			Open(inWaits, inFrom, inPort);
		}
		// A kept connection is already writable and edge-triggered epoll wouldn't report that
		// again, so the request has to be sent from here.
		GoOn();
	}
	// Continues the handshake and the transfer as far as possible without blocking.
	void GoOn()
	{
		// A result below 0 skips all the steps that follow. GNUTLS_E_AGAIN means that the socket
		// isn't ready or not there. The next call goes on at the same step, with the unsent rest
		// still in m_Request.
		ssize_t result = m_Socket < 0 ? GNUTLS_E_AGAIN : m_IsGreeted ? 0 : gnutls_handshake(m_Secure);
		m_IsGreeted = m_IsGreeted || result == 0;
		while (result >= 0 && !m_Request.empty())
		{
			result = gnutls_record_send(m_Secure, m_Request.data(), m_Request.size());
			m_Request.erase(0, static_cast<std::size_t>(std::max<ssize_t>(result, 0)));
		}
		// Reads until the socket has nothing left, since edge-triggered epoll reports only new
		// data. A result of 0 means that the server has closed the connection. It is turned into a
		// fatal error, which leaves the loop and closes this side too.
		while (result >= 0)
		{
			char bytes[16 * 1024];
			result = gnutls_record_recv(m_Secure, bytes, sizeof(bytes));
			Answer.append(bytes, static_cast<std::size_t>(std::max<ssize_t>(result, 0)));
			result = result == 0 ? GNUTLS_E_PREMATURE_TERMINATION : result;
		}
		if (gnutls_error_is_fatal(static_cast<int>(result)) != 0)
		{
			Close();
		}
		else if (Is == State::Asking && IsWhole())
		{
			Is = State::Answered; // keep Since, to measure the response time
		}
	}
	void Close()
	{
		if (m_Socket >= 0)
		{
			gnutls_deinit(m_Secure);
			close(std::exchange(m_Socket, -1));
		}
		m_IsGreeted = false;
		// Only an open request is lost. A Free line stays Free and connects again for its next
		// request.
		Become(Is == State::Asking ? State::Lost : Is);
	}

private:
	void Open(int inWaits, const sockaddr_in& inFrom, int inPort)
	{
		static const gnutls_certificate_credentials_t anybody = [] {
			gnutls_certificate_credentials_t credentials = nullptr;
			gnutls_certificate_allocate_credentials(&credentials);
			return credentials;
		}();
		m_Socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
		const int yes = 1;
		setsockopt(m_Socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof(yes));
		// Binding before connecting makes the backend see the player at this address. Its port is
		// 0, which lets the system choose one.
		bind(m_Socket, reinterpret_cast<const sockaddr*>(&inFrom), sizeof(inFrom));
		const sockaddr_in there{AF_INET, htons(static_cast<std::uint16_t>(inPort)), {htonl(INADDR_LOOPBACK)}, {}};
		// Returns before the connection stands. Until then the handshake yields GNUTLS_E_AGAIN.
		connect(m_Socket, reinterpret_cast<const sockaddr*>(&there), sizeof(there));
		gnutls_init(&m_Secure, GNUTLS_CLIENT | GNUTLS_NONBLOCK | GNUTLS_NO_SIGNAL);
		gnutls_set_default_priority(m_Secure);
		gnutls_credentials_set(m_Secure, GNUTLS_CRD_CERTIFICATE, anybody);
		gnutls_transport_set_int(m_Secure, m_Socket);
		epoll_event event{};
		event.events = EPOLLIN | EPOLLOUT | EPOLLET;
		event.data.ptr = this;
		epoll_ctl(inWaits, EPOLL_CTL_ADD, m_Socket, &event);
	}
	bool IsWhole() const
	{
		constexpr std::string_view LENGTH = "Content-Length: ";
		const std::size_t end = Answer.find("\r\n\r\n");
		const std::size_t length = Answer.find(LENGTH);
		// Without a Content-Length in the header the answer is whole when the header is.
		// Otherwise, with the header's end found at 100 and a length of 50, it is whole at 154
		// bytes, 4 of them the line breaks in between.
		return end != std::string::npos &&
		       (length > end || Answer.size() >= end + 4 + std::strtoul(&Answer[length + LENGTH.size()], nullptr, 10));
	}

	int m_Socket = -1;
	gnutls_session_t m_Secure = nullptr;
	bool m_IsGreeted = false;
	std::string m_Request;
};

// Asked counts requests when they are first sent, not their repeats. Answered counts all answers,
// refused ones too. The login is over when Answered reaches the size of START.
struct Player
{
	sockaddr_in Home{};
	std::string Device;
	std::string Ticket;
	double Start = 0.0;
	std::size_t Asked = 0;
	std::size_t Answered = 0;
	double NextQuestion = 0.0;
	std::array<Line, engine::WebRequest::MAX_CONNECTIONS> Lines;
};

// Results of one process.
struct Report
{
	int Inside = 0;
	int Newcomers = 0;
	int Lost = 0; // requests that timed out or lost their connection
	int Refused = 0;
	double Login = 0.0; // slowest in seconds, as for the next two
	double NewcomersLogin = 0.0;
	double Answer = 0.0;
};

// Simulates some of the players in a process of its own, since one process has neither the file descriptors nor the
// time for all of them.
class Crowd
{
public:
	Crowd(int inPort, int inFirst, int inCount, double inStart, double inArrival, double inNewcomers)
	    : m_Port(inPort), m_Newcomers(inNewcomers), m_Players(static_cast<std::size_t>(inCount) + NEWCOMERS)
	{
		for (std::size_t i = 0; i < m_Players.size(); ++i)
		{
			Player& player = m_Players[i];
			const int number = inFirst + static_cast<int>(i);
			// Linux treats the whole loopback block as local, so these addresses can be bound
			// without any set-up.
			player.Home = {AF_INET, 0, {htonl(INADDR_LOOPBACK + 0x10000U + static_cast<unsigned>(number))}, {}};
			player.Device = "crowd" + std::to_string(number % ACCOUNTS) + std::string(32, '.');
			// The first players of each process are the newcomers, who all start at the same time.
			// The others are spread over the arrival time: with 2,500 in 60 seconds, the one with
			// i = 1,250 starts after 30.
			player.Start = i < NEWCOMERS ? inNewcomers : inStart + inArrival * static_cast<double>(i) / inCount;
			std::for_each(player.Lines.begin(), player.Lines.end(), [i](Line& outLine) { outLine.Player = i; });
		}
	}

	Report Play(double inEnd)
	{
		double nextLook = 0.0;
		while (Now() < inEnd)
		{
			epoll_event events[256];
			// Waits at most 10 ms, so that the visit to all players below is on time even without
			// events.
			const int count = epoll_wait(m_Waits, events, static_cast<int>(std::size(events)), 10);
			for (int i = 0; i < count; ++i)
			{
				auto& line = *static_cast<Line*>(events[i].data.ptr);
				line.GoOn();
				Follow(m_Players[line.Player]);
			}
			if (Now() > nextLook)
			{
				// Starts, timeouts and pauses come without an event, so all players are visited
				// about every 0.1 seconds.
				std::for_each(m_Players.begin(), m_Players.end(), [this](Player& outPlayer) { Follow(outPlayer); });
				nextLook = Now() + 0.1;
			}
		}
		return m_Report;
	}

private:
	void Follow(Player& outPlayer)
	{
		for (Line& line : outPlayer.Lines)
		{
			const double time = Now() - line.Since;
			if (line.Is == Line::State::Answered)
			{
				Read(outPlayer, line);
			}
			else if (line.Is == Line::State::Asking ? time > PatienceFor(line)
			                                        : time > engine::WebRequest::MAX_IDLE_SECONDS)
			{
				line.Close();
			}
			// A Free line takes the next question if one is due. A Lost one keeps Asked and so
			// repeats its question, while lines that are still asking are left alone.
			if (line.Is == Line::State::Free)
			{
				line.Asked = Next(outPlayer);
			}
			else if (line.Is != Line::State::Lost || time < PAUSE)
			{
				continue;
			}
			if (line.Asked != nullptr)
			{
				m_Report.Lost += line.Is == Line::State::Lost ? 1 : 0;
				line.Ask(m_Waits, outPlayer.Home, m_Port, Write(outPlayer, *line.Asked));
			}
		}
	}

	// START stands for the address of its first element, so only the very first request gets the
	// longer time.
	static double PatienceFor(const Line& inLine) { return inLine.Asked == START ? PATIENCE_AT_THE_START : PATIENCE; }

	static const Question* Next(Player& outPlayer)
	{
		const bool isOnHisWay = outPlayer.Asked < std::size(START);
		const bool isAlone = outPlayer.Answered == outPlayer.Asked;
		// During the login only the start time and the order count, so from request 3 on a player
		// uses as many lines at once as are free. In the menu a question is due every
		// SECONDS_BETWEEN, even if earlier ones are still unanswered.
		if (Now() < (isOnHisWay ? outPlayer.Start : outPlayer.NextQuestion) ||
		    (outPlayer.Asked <= FIRST_SIDE_BY_SIDE && !isAlone))
		{
			return nullptr;
		}
		outPlayer.NextQuestion = Now() + SECONDS_BETWEEN;
		const std::size_t number = outPlayer.Asked++;
		return isOnHisWay ? &START[number] : &MENU[number % std::size(MENU)];
	}

	static std::string Write(const Player& inPlayer, const Question& inQuestion)
	{
		std::string body = inQuestion.Body != nullptr ? inQuestion.Body : "";
		if (const std::size_t device = body.find('@'); device != std::string::npos)
		{
			body.replace(device, 1, inPlayer.Device);
		}
		return (inQuestion.Body != nullptr ? "POST /v1/" : "GET /v1/") + std::string(inQuestion.Path) +
		       " HTTP/1.1\r\nHost: localhost\r\nX-Authentication-Client: " + inPlayer.Ticket +
		       "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
	}

	void Read(Player& outPlayer, Line& outLine)
	{
		constexpr std::string_view TICKET = R"("SessionTicket":")";
		const std::size_t ticket = outLine.Answer.find(TICKET);
		// Only the first ticket is taken, and all later requests carry it. Until then the header
		// is sent with an empty one.
		if (outPlayer.Ticket.empty() && ticket != std::string::npos)
		{
			const std::size_t start = ticket + TICKET.size();
			outPlayer.Ticket = outLine.Answer.substr(start, outLine.Answer.find('"', start) - start);
		}
		m_Report.Refused += outLine.Answer.starts_with("HTTP/1.1 2") ? 0 : 1;
		// Swapping frees the memory, which clear would usually keep for each of the many lines.
		std::string().swap(outLine.Answer);
		// Must come before Become, which sets Since anew.
		const double time = Now() - outLine.Since;
		outLine.Become(Line::State::Free);
		// The answer that completes the number of START ends the login. It is timed from the
		// player's planned start, so it includes lost requests and their repeats. Answers after it
		// are timed singly, from request to answer.
		if (++outPlayer.Answered == std::size(START))
		{
			const bool isNewcomer = outPlayer.Start >= m_Newcomers;
			double& slowest = isNewcomer ? m_Report.NewcomersLogin : m_Report.Login;
			slowest = std::max(slowest, Now() - outPlayer.Start);
			++(isNewcomer ? m_Report.Newcomers : m_Report.Inside);
		}
		else if (outPlayer.Answered > std::size(START))
		{
			m_Report.Answer = std::max(m_Report.Answer, time);
		}
	}

	int m_Port;
	double m_Newcomers;
	// Not resized after construction, because epoll keeps pointers to the lines inside.
	std::vector<Player> m_Players;
	int m_Waits = epoll_create1(EPOLL_CLOEXEC);
	Report m_Report;
};

void SleepUntil(double inTime)
{
	std::this_thread::sleep_for(std::chrono::duration<double>(inTime - Now()));
}

void CrowdOfPlayers(benchmark::State& inState)
{
	const auto players = static_cast<int>(inState.range(0));
	const auto arrival = static_cast<double>(inState.range(1));
	const std::string folder = NewServiceFolder();
	{
		// Creates the accounts in the folder. The block ends this backend before the measured one
		// starts on the same folder.
		TestBackend backend(folder);
		for (int i = 0; i < ACCOUNTS; ++i)
		{
			backend.Login("crowd" + std::to_string(i));
		}
	}
	const BackendProcess backend(folder, SecureOptions(folder));
	const double start = Now() + 1.0;
	// With 5,000 players in 60 seconds this is 75 seconds after the start. With 20,000 the number
	// of players decides: 140 + 15 = 155 seconds, which gives a large crowd more time to get in.
	const double newcomers = start + std::max(arrival, players * 0.007) + 15.0;
	const double end = newcomers + TIME_FOR_NEWCOMERS;
	for (auto _ : inState)
	{
		int reports[2];
		if (pipe(reports) != 0)
		{
			return;
		}
		const double before = ProcessorSeconds(backend);
		for (int first = 0; first < players; first += MAX_PER_PROCESS)
		{
			// The child must not return into the benchmark library. It leaves by _exit, which also
			// skips destructors and exit handlers, since the backend belongs to the parent.
			if (fork() == 0)
			{
				prctl(PR_SET_PDEATHSIG, SIGKILL);
				const int count = std::min(players - first, MAX_PER_PROCESS);
				Crowd crowd(backend.Port(), first, count, start, arrival, newcomers);
				const Report report = crowd.Play(end);
				// A report is shorter than PIPE_BUF, so the reports of several processes don't mix
				// in the pipe.
				_exit(write(reports[1], &report, sizeof(report)) == sizeof(report) ? 0 : 1);
			}
		}
		// Otherwise the read loop below would never see the end of the pipe.
		close(reports[1]);
		constexpr double QUIET = 5.0;
		SleepUntil(newcomers - QUIET);
		const double inside = ProcessorSeconds(backend);
		SleepUntil(newcomers);
		const std::filesystem::directory_iterator open("/proc/" + std::to_string(backend.Id()) + "/fd");
		benchmark::UserCounters& counters = inState.counters;
		// Processor time in the last 5 seconds before the newcomers, so 0.4 means 40 % of a core
		// for the crowd at that time.
		counters["core"] = (ProcessorSeconds(backend) - inside) / QUIET;
		// Also contains the menu requests of those who are already in. 50 processor seconds for
		// 5,000 players give 10 ms each.
		counters["login_ms"] = (inside - before) * 1e3 / players;
		counters["lines"] = static_cast<double>(std::distance(begin(open), std::filesystem::directory_iterator()));
		counters["MB"] = ResidentMegabytes(backend);
		// Blocks until the processes have played to the end, and stops when the last one has
		// closed its side. Counts are added up over the processes, while of the times the slowest
		// is kept.
		for (Report report; read(reports[0], &report, sizeof(report)) == sizeof(report);)
		{
			const auto keep = [&](const char* inName, double inSeconds) {
				counters[inName] = std::max<double>(counters[inName], inSeconds);
			};
			counters["inside"] += report.Inside;
			counters["newcomers"] += report.Newcomers;
			counters["lost"] += report.Lost;
			counters["refused"] += report.Refused;
			keep("login_s", report.Login);
			keep("newcomers_s", report.NewcomersLogin);
			keep("answer_s", report.Answer);
		}
		close(reports[0]);
	}
}

// A single iteration, as one run with 5,000 players already takes more than 90 seconds.
BENCHMARK(CrowdOfPlayers)
    ->Args({1'000, 10})
    ->Args({5'000, 60})
    ->Args({20'000, 60})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

} // namespace
