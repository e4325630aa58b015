#include "engine/web/WebRequest.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

using namespace engine;
using ::testing::EndsWith;
using ::testing::HasSubstr;
using ::testing::Not;
using ::testing::StartsWith;

namespace
{

// Minimal HTTP server. Responds by path, one connection after the other; requests for unknown paths get no response.
class WebServer
{
public:
	explicit WebServer(std::map<std::string, std::string> inAnswers) : m_Answers(std::move(inAnswers))
	{
		m_Socket = ::socket(AF_INET, SOCK_STREAM, 0);
		sockaddr_in address{};
		address.sin_family = AF_INET;
		address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
		socklen_t size = sizeof(address);
		::bind(m_Socket, reinterpret_cast<sockaddr*>(&address), size);
		::listen(m_Socket, 8);
		::getsockname(m_Socket, reinterpret_cast<sockaddr*>(&address), &size);
		m_Port = ntohs(address.sin_port);
		m_Thread = std::thread([this] { Serve(); });
	}
	~WebServer()
	{
		::shutdown(m_Socket, SHUT_RDWR);
		m_Thread.join();
		::close(m_Socket);
	}

	std::string Url(const std::string& inPath) const { return "http://127.0.0.1:" + std::to_string(m_Port) + inPath; }
	std::string LastRequest()
	{
		const std::lock_guard lock(m_Mutex);
		return m_LastRequest;
	}
	// Returns how the client closed its last unanswered connection: 0 after a normal close, otherwise the errno.
	int CloseError()
	{
		const std::lock_guard lock(m_Mutex);
		const timeval patience{.tv_sec = 10, .tv_usec = 0};
		::setsockopt(m_Unanswered.back(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
		char rest = 0;
		return ::read(m_Unanswered.back(), &rest, 1) < 0 ? errno : 0;
	}

private:
	void Serve()
	{
		for (int client = ::accept(m_Socket, nullptr, nullptr); client >= 0;
		     client = ::accept(m_Socket, nullptr, nullptr))
		{
			const std::string request = Receive(client);
			const std::size_t path = request.find(' ') + 1;
			const auto response = m_Answers.find(request.substr(path, request.find(' ', path) - path));
			{
				const std::lock_guard lock(m_Mutex);
				m_LastRequest = request;
				if (response == m_Answers.end())
				{
					m_Unanswered.push_back(client);
					continue;
				}
			}
			const std::string text = "HTTP/1.1 " + response->second;
			static_cast<void>(::write(client, text.data(), text.size()));
			::close(client);
		}
		for (const int client : m_Unanswered)
		{
			::close(client);
		}
	}

	static std::string Receive(int inClient)
	{
		std::string request;
		char bytes[4096];
		std::size_t length = std::string::npos;
		while (request.size() < length)
		{
			const ssize_t count = ::read(inClient, bytes, sizeof(bytes));
			if (count <= 0)
			{
				break;
			}
			request.append(bytes, static_cast<std::size_t>(count));
			const std::size_t end = request.find("\r\n\r\n");
			const std::size_t body = request.find("Content-Length: ");
			if (end != std::string::npos)
			{
				length = end + 4 + (body < end ? std::stoul(request.substr(body + 16)) : 0);
			}
		}
		return request;
	}

	std::map<std::string, std::string> m_Answers;
	int m_Socket = -1;
	int m_Port = 0;
	std::thread m_Thread;
	std::mutex m_Mutex;
	std::string m_LastRequest;
	std::vector<int> m_Unanswered;
};

class Asker final : public Component
{
public:
	Task Ask(WebRequestOptions inOptions)
	{
		WebRequest request(inOptions);
		co_await request;
		Answer = request.Answer();
	}

	std::optional<WebResponse> Answer;
};
const Registration<Asker> ASKER("Asker");

WebResponse Ask(const WebRequestOptions& inOptions)
{
	Asker& asker = SceneObject::Create("Asker").AddComponent<Asker>();
	asker.StartTask(asker.Ask(inOptions));
	EXPECT_FALSE(asker.Answer) << "never inside the call";
	for (const double end = Time::Real() + 20.0; !asker.Answer && Time::Real() < end;)
	{
		Frame::Run(Time::SERVER_FRAME);
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	return asker.Answer.value_or(WebResponse{});
}

} // namespace

TEST(WebRequest, SendsMethodHeadersAndBodyAndReturnsTheResponse)
{
	WebServer server({{"/region", "200 OK\r\n\r\nEUWest"},
	                  {"/login", "403 Forbidden\r\n\r\n{\"error\":\"banned\"}"},
	                  {"/moved", "302 Found\r\nLocation: /region\r\n\r\n"}});
	const WebResponse region = Ask({.Url = server.Url("/region")});
	EXPECT_EQ(region.Status, 200);
	EXPECT_EQ(region.Text, "EUWest");
	EXPECT_EQ(region.Error, "");
	EXPECT_THAT(server.LastRequest(), StartsWith("GET /region HTTP/1.1\r\n"));

	const std::string body("a\0b", 3);
	const WebResponse login = Ask({.Url = server.Url("/login"),
	                               .Method = "POST",
	                               .Headers = {{"Content-Type", "application/json"}, {"X-Token", "secret"}},
	                               .Body = body});
	EXPECT_EQ(login.Status, 403);
	EXPECT_EQ(login.Text, "{\"error\":\"banned\"}");
	EXPECT_EQ(login.Error, "") << "an HTTP response isn't an error";
	EXPECT_THAT(server.LastRequest(), StartsWith("POST /login HTTP/1.1\r\n"));
	EXPECT_THAT(server.LastRequest(), HasSubstr("\r\nContent-Type: application/json\r\nX-Token: secret\r\n"));
	EXPECT_THAT(server.LastRequest(), EndsWith("\r\n\r\n" + body));

	EXPECT_EQ(Ask({.Url = server.Url("/moved")}).Text, "EUWest");
	EXPECT_EQ(Ask({.Url = server.Url("/moved"), .Headers = {{"X-Token", "secret"}}}).Status, 302)
	    << "redirects must not pass on the token";
}

TEST(WebRequest, LoopbackAddressesBypassTheProxy)
{
	WebServer server({std::pair{"/region", "200 OK\r\n\r\nEUWest"}});
	WebServer proxy(
	    {{"http://play.example/", "200 OK\r\n\r\nfrom far away"},
	     {"http://localhost.play.example/", "302 Found\r\nLocation: " + server.Url("/region") + "\r\n\r\n"}});
	constexpr const char* VARIABLES[] = {"http_proxy", "https_proxy", "all_proxy"};
	for (const char* variable : VARIABLES)
	{
		::setenv(variable, proxy.Url("").c_str(), 1);
	}
	EXPECT_EQ(Ask({.Url = server.Url("/region")}).Text, "EUWest");
	for (const char* url : {"http://127.0.0.1:1/", "https://127.0.0.1:1/", "http://127.8.0.2:1/", "http://localhost:1/",
	                        "HTTP://LocalHost:1/", "http://[::1]:1/", "http://anna:secret@localhost:1/"})
	{
		EXPECT_TRUE(WebRequest::IsLoopback(url)) << url;
		EXPECT_NE(Ask({.Url = url, .TimeLimit = 2.0}).Error, "") << url;
		EXPECT_EQ(proxy.LastRequest(), "") << url;
	}
	EXPECT_EQ(Ask({.Url = "http://play.example/"}).Text, "from far away") << "other hosts still need the proxy";
	EXPECT_EQ(Ask({.Url = "http://localhost.play.example/"}).Text, "EUWest") << "a redirect leaves the proxy";
	EXPECT_THAT(proxy.LastRequest(), StartsWith("GET http://localhost.play.example/"));
	for (const char* variable : VARIABLES)
	{
		::unsetenv(variable);
	}
}

TEST(WebRequest, FailedRequestsHaveAnErrorAndNoStatus)
{
	WebServer server({{"/dead", "502 Bad Gateway\r\n\r\n<html>"}, {"/late", "504 Gateway Timeout\r\n\r\n"}});
	const WebRequestOptions orders[] = {
	    {.Url = server.Url("/silent"), .TimeLimit = 0.2},
	    {.Url = server.Url("/silent"), .IdleTimeout = 1},
	    {.Url = server.Url("/dead")},
	    {.Url = server.Url("/late")},
	    {.Url = "http://127.0.0.1:1/"},
	    {.Url = "file:///etc/hostname"},
	    {.Url = "https" + server.Url("/").substr(4), .TimeLimit = 0.2},
	    {.Url = server.Url("/"), .Headers = {{"X-Name", "Anna\r\nX-Admin: 1"}}},
	};
	for (const WebRequestOptions& options : orders)
	{
		const WebResponse response = Ask(options);
		EXPECT_NE(response.Error, "") << options.Url;
		EXPECT_EQ(response.Status, 0) << options.Url;
		EXPECT_EQ(response.Text, "") << options.Url;
	}
	EXPECT_THAT(server.LastRequest(), Not(HasSubstr("X-Admin")));
}

TEST(WebRequest, EndingTheTaskResetsTheConnection)
{
	WebServer server({});
	Asker& asker = SceneObject::Create("Asker").AddComponent<Asker>();
	asker.StartTask(asker.Ask({.Url = server.Url("/silent")}));
	while (server.LastRequest().empty())
	{
		Frame::Run(Time::SERVER_FRAME);
	}
	asker.Holder().SetActive(false);
	Frame::Run(Time::SERVER_FRAME);
	EXPECT_FALSE(asker.Answer);
	EXPECT_EQ(server.CloseError(), ECONNRESET);
}

// After a normal close, TCP would keep sending for minutes, and the server might still execute the request.
TEST(WebRequest, TimedOutRequestResetsTheConnection)
{
	WebServer server({});
	for (const WebRequestOptions& options :
	     {WebRequestOptions{.Url = server.Url("/late"), .Method = "POST", .TimeLimit = 0.2},
	      WebRequestOptions{.Url = server.Url("/dead"), .Method = "POST", .IdleTimeout = 1}})
	{
		EXPECT_NE(Ask(options).Error, "");
		EXPECT_EQ(server.CloseError(), ECONNRESET) << options.Url;
	}
}
