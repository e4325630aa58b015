#include "engine/web/WebRequest.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Time.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <netinet/in.h>
#include <strings.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdlib>
#include <random>

namespace engine
{

namespace
{

// Maximum length of a response in bytes. No legitimate one is longer.
constexpr std::size_t MAX_LENGTH = 64 * 1024 * 1024;

std::size_t Append(char* inBytes, std::size_t, std::size_t inCount, void* outText)
{
	std::string& text = *static_cast<std::string*>(outText);
	if (text.size() + inCount > MAX_LENGTH)
	{
		return 0; // aborts the transfer
	}
	text.append(inBytes, inCount);
	return inCount;
}

// All requests run together and share their connections. Lives until the process ends, because a task may hold a
// request until then.
CURLM* MultiHandle()
{
	static CURLM* const crowd = [] {
		CURLM* all = curl_multi_init();
		curl_multi_setopt(all, CURLMOPT_MAX_HOST_CONNECTIONS, long{WebRequest::MAX_CONNECTIONS});
		return all;
	}();
	return crowd;
}

bool g_BlocksFrames = false;

// Otherwise the system would go on sending what is buffered for a closed connection, for minutes and even after the
// game has ended. A cancelled purchase would then still be made, in addition to the next attempt.
int DiscardUnsentData(void*, curl_socket_t inSocket, curlsocktype)
{
	const linger atOnce{.l_onoff = 1, .l_linger = 0};
	setsockopt(inSocket, SOL_SOCKET, SO_LINGER, &atOnce, sizeof(atOnce));
	return CURL_SOCKOPT_OK;
}

std::string& CaFile()
{
	static std::string file;
	return file;
}

bool IsOneLine(const std::string& inText)
{
	return std::none_of(inText.begin(), inText.end(),
	                    [](unsigned char inLetter) { return inLetter < 0x20 && inLetter != '\t'; });
}

// Value of CURLOPT_NOPROXY: the hosts of the environment's no_proxy, and those of WebRequest::IsLoopback. A proxy would
// look for them on its own machine, and read the player's login.
std::string HostsWithoutProxy()
{
	const char* hosts = std::getenv("no_proxy");
	hosts = hosts != nullptr ? hosts : std::getenv("NO_PROXY");
	const std::string others = hosts != nullptr ? hosts : "";
	return others == "*" ? others : "localhost,127.0.0.0/8,::1," + others; // "*" means all hosts only by itself
}

// Random, so that thousands of clients don't return in the same moment after a restart of the server.
double SecondsToNextAttempt()
{
	static std::random_device chance;
	return std::uniform_real_distribution(0.5, 1.5)(chance);
}

// Sent by a proxy that can't reach the server.
bool IsGatewayError(long inStatus)
{
	return inStatus >= 502 && inStatus <= 504;
}

} // namespace

struct WebRequest::Transfer
{
	CURL* One = curl_easy_init();
	curl_slist* Headers = nullptr;
	double TimeLimit = 0.0;
	double QueueTimeLimit = 0.0;
	double IdleTimeout = 0.0;
	double Start = Time::Real();
	double Turn = Start;  // end of the time in the queue, or now
	bool IsTaken = false; // connected, and the TLS handshake can begin

	Transfer() = default;
	bool IsSent() const
	{
		curl_off_t time = 0;
		curl_easy_getinfo(One, CURLINFO_PRETRANSFER_TIME_T, &time);
		return time > 0;
	}
	Transfer(const Transfer&) = delete;
	~Transfer()
	{
		curl_multi_remove_handle(MultiHandle(), One);
		curl_easy_cleanup(One);
		curl_slist_free_all(Headers);
	}
};

WebRequest::WebRequest(const WebRequestOptions& inOptions) : TaskAwaiter(Phase::Frame), m_Options(inOptions)
{
	// Against header injection: a line break in a value could add further headers.
	const bool isSound = std::all_of(inOptions.Headers.begin(), inOptions.Headers.end(), [](const auto& inHeader) {
		return IsOneLine(inHeader.first) && IsOneLine(inHeader.second);
	});
	if (!isSound)
	{
		End("A header holds a line break");
		return;
	}
	m_RetryEnd = Time::Real() + inOptions.RetryTime;
	StartAttempt();
}

WebRequest::~WebRequest() = default;

void WebRequest::SetCaFile(std::string inFile)
{
	CaFile() = std::move(inFile);
}

bool WebRequest::IsLoopback(const std::string& inUrl)
{
	const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
	char* text = nullptr;
	if (curl_url_set(url.get(), CURLUPART_URL, inUrl.c_str(), 0) != CURLUE_OK ||
	    curl_url_get(url.get(), CURLUPART_HOST, &text, 0) != CURLUE_OK)
	{
		return false;
	}
	const std::unique_ptr<char, decltype(&curl_free)> host(text, curl_free);
	in_addr address{};
	return strcasecmp(text, "localhost") == 0 || std::string_view(text) == "[::1]" ||
	       (inet_pton(AF_INET, text, &address) == 1 && ntohl(address.s_addr) >> IN_CLASSA_NSHIFT == IN_LOOPBACKNET);
}

void ClockOverrides::BlockFramesOnRequests()
{
	g_BlocksFrames = true;
}

void WebRequest::StartAttempt()
{
	m_NextAttempt = 0.0;
	m_Response = {};
	m_Transfer = std::make_unique<Transfer>();
	SetUp(m_Options);
	if (m_Options.RetryTime > 0.0)
	{
		const double left = m_RetryEnd - Time::Real();
		m_Transfer->TimeLimit = std::min(m_Transfer->TimeLimit, left);
		m_Transfer->QueueTimeLimit = std::min(m_Transfer->QueueTimeLimit, left - m_Transfer->TimeLimit);
	}
	curl_multi_add_handle(MultiHandle(), m_Transfer->One);
}

void WebRequest::SetUp(const WebRequestOptions& inOptions)
{
	CURL* transfer = m_Transfer->One;
	curl_easy_setopt(transfer, CURLOPT_PRIVATE, this);
	curl_easy_setopt(transfer, CURLOPT_URL, inOptions.Url.c_str());
	curl_easy_setopt(transfer, CURLOPT_NOPROXY, HostsWithoutProxy().c_str());
	curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
	curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
	// Otherwise the frame would wait for the DNS lookup of a cancelled request.
	curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);
	curl_easy_setopt(transfer, CURLOPT_MAXAGE_CONN, long{MAX_IDLE_SECONDS});
	curl_easy_setopt(transfer, CURLOPT_SOCKOPTFUNCTION, DiscardUnsentData);
	m_Transfer->TimeLimit = inOptions.TimeLimit;
	m_Transfer->QueueTimeLimit = inOptions.QueueTimeLimit;
	m_Transfer->IdleTimeout = inOptions.IdleTimeout;
	// Called when there is a connection on which the TLS handshake can begin.
	const auto handleTaken = [](CURL*, void*, void* outTransfer) {
		static_cast<Transfer*>(outTransfer)->IsTaken = true;
		return CURLE_OK;
	};
	curl_easy_setopt(transfer, CURLOPT_SSL_CTX_FUNCTION, +handleTaken);
	curl_easy_setopt(transfer, CURLOPT_SSL_CTX_DATA, m_Transfer.get());
	if (inOptions.IdleTimeout > 0)
	{
		curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_LIMIT, 1L);
		curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_TIME, static_cast<long>(inOptions.IdleTimeout));
	}
	curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, Append);
	curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &m_Response.Text);

	// The system's certificates stay valid, because they are in a separate folder.
	if (!CaFile().empty())
	{
		curl_easy_setopt(transfer, CURLOPT_CAINFO, CaFile().c_str());
	}

	const bool isQuestion = inOptions.Method == "GET";
	curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, isQuestion && inOptions.Headers.empty() ? 1L : 0L);
	if (!isQuestion)
	{
		curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(inOptions.Body.size()));
		curl_easy_setopt(transfer, CURLOPT_COPYPOSTFIELDS, inOptions.Body.c_str());
		curl_easy_setopt(transfer, CURLOPT_CUSTOMREQUEST, inOptions.Method.c_str());
	}
	for (const auto& [name, value] : inOptions.Headers)
	{
		// curl expects a semicolon for an empty value.
		const std::string line = value.empty() ? name + ";" : name + ": " + value;
		m_Transfer->Headers = curl_slist_append(m_Transfer->Headers, line.c_str());
	}
	curl_easy_setopt(transfer, CURLOPT_HTTPHEADER, m_Transfer->Headers);
}

void WebRequest::End(const std::string& inError)
{
	m_Response.Error = inError;
	const double next = inError.empty() ? m_RetryEnd : Time::Real() + SecondsToNextAttempt();
	m_IsOver = next >= m_RetryEnd;
	m_NextAttempt = m_IsOver ? 0.0 : next;
}

// A server that has accepted the connection, but not answered the TLS handshake yet, is busy with other clients. Giving
// up and trying again would only lead to the end of its queue.
void WebRequest::CheckTimeouts()
{
	const double now = Time::Real();
	Transfer& transfer = *m_Transfer;
	const bool isSent = transfer.IsSent();
	if (transfer.IsTaken && !isSent)
	{
		transfer.Turn = std::min(now, transfer.Start + transfer.QueueTimeLimit);
	}
	const bool isOnItsWay = isSent || transfer.IsTaken || transfer.IdleTimeout <= 0.0;
	const bool isDead = !isOnItsWay && now - transfer.Start > transfer.IdleTimeout;
	if (isDead || now - transfer.Turn > transfer.TimeLimit)
	{
		m_Transfer.reset();
		m_Response = {};
		End("The server does not answer");
	}
}

bool WebRequest::IsDue()
{
	if (m_NextAttempt > 0.0 && Time::Real() >= m_NextAttempt)
	{
		StartAttempt();
	}
	while (!m_IsOver && m_NextAttempt == 0.0)
	{
		StepAll();
		if (!m_IsOver && m_NextAttempt == 0.0)
		{
			CheckTimeouts();
		}
		if (m_IsOver || !g_BlocksFrames)
		{
			break;
		}
		constexpr int PATIENCE = 100; // milliseconds
		curl_multi_poll(MultiHandle(), nullptr, 0, PATIENCE, nullptr);
	}
	return m_IsOver;
}

void WebRequest::StepAll()
{
	int running = 0;
	curl_multi_perform(MultiHandle(), &running);
	int left = 0;
	while (const CURLMsg* message = curl_multi_info_read(MultiHandle(), &left))
	{
		WebRequest* request = nullptr;
		long status = 0;
		curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &request);
		curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
		if (IsGatewayError(status))
		{
			request->m_Response = {};
			request->End("The proxy can't reach the server");
			continue;
		}
		request->m_Response.Status = static_cast<int>(status);
		request->End(message->data.result != CURLE_OK ? curl_easy_strerror(message->data.result) : "");
	}
}

} // namespace engine
