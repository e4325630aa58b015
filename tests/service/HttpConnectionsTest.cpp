#include "service/http/HttpConnections.h"
#include "engine/core/Storage.h"
#include "engine/web/WebRequest.h"
#include "service/http/HttpServer.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstddef>
#include <cstdlib>
#include <fstream>
#include <iterator>

// Clients that connect to the backend and send no request. Always with TLS, as players connect.

namespace
{

constexpr unsigned MAX_CONNECTIONS = 30;

std::string ReadFile(const std::string& inFile)
{
	std::ifstream file(inFile);
	return {std::istreambuf_iterator<char>(file), {}};
}

class HttpConnectionsTest : public testing::Test
{
protected:
	static void SetUpTestSuite()
	{
		const std::string folder = engine::Storage::Folder() + "/certificate";
		ASSERT_EQ(std::system(("tools/make-certificate 127.0.0.1 " + folder).c_str()), 0);
		engine::WebRequest::SetCaFile(folder + "/ca.pem");
	}

	void Serve(unsigned inMostConnections = MAX_CONNECTIONS)
	{
		const std::string folder = engine::Storage::Folder() + "/certificate";
		m_Server = std::make_unique<service::HttpServer>(
		    service::HttpServer::Settings{.Port = 0,
		                                  .Certificate = ReadFile(folder + "/certificate.pem"),
		                                  .Key = ReadFile(folder + "/key.pem"),
		                                  .MaxConnections = inMostConnections},
		    [](const service::HttpRequest&) { return service::HttpResponse{.Status = 204, .Body = nullptr}; },
		    [] { return false; });
	}
	~HttpConnectionsTest() override
	{
		service::Clock::SetAhead(0);
		for (const int connection : m_Connections)
		{
			close(connection);
		}
	}

	void OpenConnection(const std::string& inFrom, const std::string& inFirstBytes = {}, int inTurns = 20)
	{
		sockaddr_in6 address{};
		address.sin6_family = AF_INET6;
		inet_pton(AF_INET6, inFrom.c_str(), &address.sin6_addr);
		m_Connections.push_back(socket(AF_INET6, SOCK_STREAM, 0));
		ASSERT_EQ(bind(m_Connections.back(), reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0)
		    << inFrom;
		address.sin6_port = htons(static_cast<std::uint16_t>(m_Server->Port()));
		ASSERT_EQ(connect(m_Connections.back(), reinterpret_cast<const sockaddr*>(&address), sizeof(address)), 0);
		send(m_Connections.back(), inFirstBytes.data(), inFirstBytes.size(), MSG_NOSIGNAL);
		Turn(inTurns);
	}
	bool IsClosed(int inLine) const
	{
		char bytes[4096]; // a handshake may have been answered
		ssize_t size = 0;
		do
		{
			size = recv(inLine, bytes, sizeof(bytes), MSG_DONTWAIT);
		} while (size > 0);
		return size == 0 || errno != EAGAIN;
	}

	void Turn(int inTimes)
	{
		for (int i = 0; i < inTimes; ++i)
		{
			m_Server->Turn(1);
		}
	}
	int AskAsPlayer()
	{
		engine::WebRequest request("https://127.0.0.1:" + std::to_string(m_Server->Port()) + "/");
		while (!request.IsDue())
		{
			m_Server->Turn(1);
		}
		return request.Answer().Status;
	}

	// Returns the first packet of a client's TLS handshake.
	static std::string Greeting()
	{
		const int listener = socket(AF_INET, SOCK_STREAM, 0);
		sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
		socklen_t size = sizeof(address);
		bind(listener, reinterpret_cast<sockaddr*>(&address), size);
		getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
		listen(listener, 1);
		engine::WebRequest request("https://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/");
		std::string greeting;
		int connection = -1;
		while (greeting.empty() && !request.IsDue())
		{
			connection = connection < 0 ? accept4(listener, nullptr, nullptr, SOCK_NONBLOCK) : connection;
			char bytes[4096];
			const ssize_t received = recv(connection, bytes, sizeof(bytes), MSG_DONTWAIT);
			greeting.assign(bytes, static_cast<std::size_t>(std::max<ssize_t>(received, 0)));
		}
		close(connection);
		close(listener);
		return greeting;
	}

	std::unique_ptr<service::HttpServer> m_Server;
	std::vector<int> m_Connections;
};

// The kernel checks in the background whether a new address is taken. Until then, it can't be used.
bool WaitForAddress(const in6_addr& inAddress)
{
	sockaddr_in6 address{};
	address.sin6_family = AF_INET6;
	address.sin6_addr = inAddress;
	const int probe = socket(AF_INET6, SOCK_STREAM, 0);
	bool isThere = false;
	for (int i = 0; i < 1000 && !isThere; ++i)
	{
		isThere = bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
		usleep(isThere ? 0 : 10'000);
	}
	close(probe);
	return isThere;
}

// Creates a network namespace for this process, whose loopback device has these addresses as well. Returns false if
// that is not allowed.
bool MakeNetworkWith(std::initializer_list<const char*> inAddresses)
{
	if (unshare(CLONE_NEWNET) != 0 && unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0)
	{
		return false;
	}
	const int control = socket(AF_INET6, SOCK_DGRAM, 0);
	ifreq loopback{};
	std::string("lo").copy(loopback.ifr_name, IFNAMSIZ);
	loopback.ifr_flags = IFF_UP | IFF_LOOPBACK | IFF_RUNNING;
	bool isReady = ioctl(control, SIOCSIFFLAGS, &loopback) == 0;
	ioctl(control, SIOCGIFINDEX, &loopback);
	struct // in6_ifreq, whose header conflicts with the others
	{
		in6_addr Address;
		std::uint32_t Prefix;
		int Device;
	} wanted{{}, 64, loopback.ifr_ifindex};
	for (const char* address : inAddresses)
	{
		inet_pton(AF_INET6, address, &wanted.Address);
		isReady = isReady && ioctl(control, SIOCSIFADDR, &wanted) == 0 && WaitForAddress(wanted.Address);
	}
	close(control);
	return isReady;
}

// As on a system that was started without IPv6.
void ForbidIPv6()
{
	sock_filter steps[] = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
	                       BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_socket, 0, 3),
	                       BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, args)),
	                       BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, AF_INET6, 0, 1),
	                       BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EAFNOSUPPORT),
	                       BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW)};
	const sock_fprog program{static_cast<unsigned short>(std::size(steps)), steps};
	prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
	prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program);
}

} // namespace

TEST_F(HttpConnectionsTest, SilentConnectionsCostNothingAndTimeOut)
{
	using namespace std::chrono;
	Serve();
	const std::string greeting = Greeting();
	ASSERT_GT(greeting.size(), 100u);
	for (const std::string& words : {std::string(), greeting.substr(0, 1), greeting.substr(0, 60), greeting})
	{
		OpenConnection("::ffff:127.0.0.1", words); // some machines have no IPv6
	}
	EXPECT_EQ(AskAsPlayer(), 204);

	// An idle server must wait for the full time instead of spinning. A busy machine only makes that longer.
	const steady_clock::time_point start = steady_clock::now();
	for (int i = 0; i < 10; ++i)
	{
		m_Server->Turn(100);
	}
	EXPECT_GT(steady_clock::now() - start, milliseconds(500));
	for (const int connection : m_Connections)
	{
		EXPECT_FALSE(IsClosed(connection));
	}

	service::Clock::SetAhead(service::HttpConnections::FIRST_REQUEST_TIMEOUT + service::SECOND);
	Turn(50);
	for (const int connection : m_Connections)
	{
		EXPECT_TRUE(IsClosed(connection));
	}
}

// IPv6 clients choose the second half of their address themselves, and often a part of the first half.
TEST_F(HttpConnectionsTest, ManyAddressesOfOneSubnetLeaveRoomForOthers)
{
	const std::initializer_list<const char*> home = {"fd00:9::3", "fd00:9::4", "fd00:9:0:5::5", "fd00:9:0:ff::6"};
	if (!MakeNetworkWith(home))
	{
		GTEST_SKIP() << "network namespaces are not allowed on this machine";
	}
	Serve();
	for (unsigned i = 0; i < MAX_CONNECTIONS; ++i)
	{
		for (const char* address : home)
		{
			OpenConnection(address);
		}
	}
	EXPECT_EQ(AskAsPlayer(), 204);
}

TEST_F(HttpConnectionsTest, OnlyAProxyOnThisMachineCanNameTheClientsAddress)
{
	if (!MakeNetworkWith({"fd00:9::3"}))
	{
		GTEST_SKIP() << "network namespaces are not allowed on this machine";
	}
	const std::string folder = engine::Storage::Folder() + "/elsewhere";
	ASSERT_EQ(std::system(("tools/make-certificate fd00:9::3 " + folder).c_str()), 0);
	engine::WebRequest::SetCaFile(folder + "/ca.pem");
	struct Case
	{
		bool IsElsewhere;
		std::vector<std::string> Forwarded;
		const char* Address;
	};
	const Case cases[] = {{false, {}, ""},
	                      {false, {"203.0.113.7"}, "::ffff:203.0.113.7"},
	                      {false, {"198.51.100.1, 203.0.113.7"}, "::ffff:203.0.113.7"},
	                      {false, {"198.51.100.1", "2001:db8:1:2::3"}, "2001:db8:1::"},
	                      {false, {"198.51.100.1, 127.0.0.1"}, ""},
	                      {true, {"198.51.100.1"}, "fd00:9::"}};
	for (const Case& row : cases)
	{
		std::string address;
		service::HttpServer::Settings settings;
		if (row.IsElsewhere)
		{
			settings = {.Certificate = ReadFile(folder + "/certificate.pem"), .Key = ReadFile(folder + "/key.pem")};
		}
		service::HttpServer server(
		    settings,
		    [&](const service::HttpRequest& inRequest) {
			    address = inRequest.ClientAddress;
			    return service::HttpResponse{.Status = 204, .Body = nullptr};
		    },
		    [] { return false; });
		engine::WebRequestOptions options;
		options.Url = (row.IsElsewhere ? "https://[fd00:9::3]:" : "http://127.0.0.1:") + std::to_string(server.Port());
		for (const std::string& value : row.Forwarded)
		{
			options.Headers.emplace_back("X-Forwarded-For", value);
		}
		engine::WebRequest request(options);
		while (!request.IsDue())
		{
			server.Turn(1);
		}
		EXPECT_EQ(request.Answer().Status, 204) << request.Answer().Error;
		EXPECT_EQ(address, row.Address);
	}
}

TEST_F(HttpConnectionsTest, WorksOnSystemsWithoutIPv6)
{
	ForbidIPv6();
	ASSERT_EQ(socket(AF_INET6, SOCK_STREAM, 0), -1);
	Serve();
	EXPECT_EQ(AskAsPlayer(), 204);
}

TEST_F(HttpConnectionsTest, StartupErrorsNameTheReason)
{
	Serve();
	const std::string folder = engine::Storage::Folder() + "/certificate/";
	struct Case
	{
		int Port;
		const char* Key;
		const char* Reason;
	};
	const Case cases[] = {{m_Server->Port(), "key.pem", "Address already in use"},
	                      {0, "ca-key.pem", "The certificate and the given key do not match"},
	                      {0, "ca.pem", "certificate/key"}};
	for (const Case& row : cases)
	{
		try
		{
			service::HttpServer({.Port = row.Port,
			                     .Certificate = ReadFile(folder + "certificate.pem"),
			                     .Key = ReadFile(folder + row.Key)},
			                    {}, {});
			ADD_FAILURE() << row.Reason;
		}
		catch (const std::exception& error)
		{
			EXPECT_NE(std::string(error.what()).find(row.Reason), std::string::npos) << error.what();
		}
	}
}

TEST_F(HttpConnectionsTest, NewConnectionsAreAdmittedInOrderWithoutDelayingEstablishedOnes)
{
	constexpr int CROWD = 100;
	Serve(3 * CROWD);
	const std::string greeting = Greeting();
	ASSERT_EQ(AskAsPlayer(), 204); // this connection stays open
	for (int i = 0; i < CROWD; ++i)
	{
		OpenConnection("::ffff:127.0.1." + std::to_string(i + 1), greeting, 0);
	}
	const auto countGreeted = [this] {
		int count = 0;
		char byte = 0;
		for (const int connection : m_Connections)
		{
			const bool isGreeted = recv(connection, &byte, 1, MSG_DONTWAIT | MSG_PEEK) > 0;
			EXPECT_TRUE(!isGreeted || connection == m_Connections[static_cast<std::size_t>(count)])
			    << "admitted out of order";
			count += isGreeted ? 1 : 0;
		}
		return count;
	};
	EXPECT_EQ(AskAsPlayer(), 204);
	EXPECT_LT(countGreeted(), CROWD / 2);
	Turn(CROWD);
	EXPECT_EQ(countGreeted(), CROWD);
}

TEST_F(HttpConnectionsTest, ManyConnectionsFromOneAddressDoNotDelayOthers)
{
	constexpr int MANY = 300;
	Serve(4 * MANY);
	const std::string greeting = Greeting();
	for (int i = 0; i < MANY; ++i)
	{
		OpenConnection("::ffff:127.0.1.1", greeting, 0);
	}
	Turn(3);
	OpenConnection("::ffff:127.0.1.2", greeting, 30);
	char byte = 0;
	EXPECT_EQ(recv(m_Connections.back(), &byte, 1, MSG_DONTWAIT | MSG_PEEK), 1);
	EXPECT_EQ(recv(m_Connections[MANY - 1], &byte, 1, MSG_DONTWAIT | MSG_PEEK), -1)
	    << "all connections were accepted at once";
}

TEST_F(HttpConnectionsTest, QueuedRequestWaitsBeyondItsTimeLimit)
{
	Serve();
	const std::string url = "https://127.0.0.1:" + std::to_string(m_Server->Port()) + "/";
	engine::WebRequest patient(engine::WebRequestOptions{.Url = url, .TimeLimit = 2.0, .QueueTimeLimit = 60.0});
	engine::WebRequest hasty(engine::WebRequestOptions{.Url = url, .TimeLimit = 3.0});
	while (!hasty.IsDue())
	{
		ASSERT_FALSE(patient.IsDue());
	}
	EXPECT_EQ(hasty.Answer().Status, 0);
	while (!patient.IsDue())
	{
		m_Server->Turn(1);
	}
	EXPECT_EQ(patient.Answer().Status, 204);
}
