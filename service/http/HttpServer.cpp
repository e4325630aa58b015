#include "service/http/HttpServer.h"

#include "engine/core/Log.h"
#include "service/http/HttpConnections.h"

#include <algorithm>
#include <arpa/inet.h>
#include <charconv>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <microhttpd.h>
#include <netinet/in.h>
#include <stdexcept>
#include <strings.h>
#include <sys/resource.h>
#include <unistd.h>
#include <utility>

namespace service
{

namespace
{

// Bytes for each connection: the headers of a request and its response.
constexpr std::size_t CONNECTION_MEMORY = 6 * 1024;
// Descriptors that the database, the log and the events need.
constexpr rlim_t SPARE_FILES = 64;
// One subnet may hold a third of all connections. Whole towns can share one address.
constexpr unsigned SUBNET_SHARE = 3;

constexpr const char* TLS_VERSIONS = "NORMAL:-VERS-ALL:+VERS-TLS1.3:+VERS-TLS1.2";

unsigned AllowedConnections(unsigned inMost)
{
	rlimit files{};
	getrlimit(RLIMIT_NOFILE, &files);
	files.rlim_cur = files.rlim_max;
	setrlimit(RLIMIT_NOFILE, &files);
	getrlimit(RLIMIT_NOFILE, &files);
	return static_cast<unsigned>(std::min<rlim_t>(inMost, std::max(files.rlim_cur, 2 * SPARE_FILES) - SPARE_FILES));
}

std::string_view HeaderOf(MHD_Connection* inConnection, const char* inName)
{
	const char* value = MHD_lookup_connection_value(inConnection, MHD_HEADER_KIND, inName);
	return value != nullptr ? value : "";
}

// The library has already refused invalid lengths.
std::size_t AnnouncedLength(MHD_Connection* inConnection)
{
	const std::string_view text = HeaderOf(inConnection, MHD_HTTP_HEADER_CONTENT_LENGTH);
	std::size_t length = 0;
	std::from_chars(text.data(), text.data() + text.size(), length);
	return length;
}

// False for ambiguous lengths, which allow request smuggling.
bool HasClearLength(MHD_Connection* inConnection)
{
	int lengths = 0;
	MHD_get_connection_values(
	    inConnection, MHD_HEADER_KIND,
	    [](void* outLengths, MHD_ValueKind, const char* inName, const char*) {
		    const bool isLength = strcasecmp(inName, MHD_HTTP_HEADER_CONTENT_LENGTH) == 0 ||
		                          strcasecmp(inName, MHD_HTTP_HEADER_TRANSFER_ENCODING) == 0;
		    *static_cast<int*>(outLengths) += isLength ? 1 : 0;
		    return MHD_YES;
	    },
	    &lengths);
	return lengths <= 1;
}

int RefusalOf(MHD_Connection* inConnection)
{
	return !HasClearLength(inConnection)                               ? MHD_HTTP_BAD_REQUEST
	       : AnnouncedLength(inConnection) > HttpServer::MAX_BODY_SIZE ? MHD_HTTP_CONTENT_TOO_LARGE
	                                                                   : 0;
}

// Some hosts disable IPv6.
bool HasIPv6()
{
	const int line = socket(AF_INET6, SOCK_STREAM | SOCK_CLOEXEC, 0);
	if (line >= 0)
	{
		close(line);
	}
	return line >= 0;
}

// The library's first error message is the cause of the others.
void KeepFirst(void* outComplaint, const char* inFormat, std::va_list inValues)
{
	auto& complaint = *static_cast<std::string*>(outComplaint);
	if (complaint.empty())
	{
		char text[256];
		std::vsnprintf(text, sizeof(text), inFormat, inValues);
		complaint = std::string_view(text).substr(0, std::strcspn(text, "\n"));
	}
}

// Returns an empty string for this machine.
std::string SubnetText(const sockaddr& inAddress)
{
	const in6_addr home = SubnetOf(inAddress);
	const bool isFour = IN6_IS_ADDR_V4MAPPED(&home);
	if (IN6_IS_ADDR_LOOPBACK(&home) || (isFour && home.s6_addr[12] == IN_LOOPBACKNET))
	{
		return {};
	}
	char text[INET6_ADDRSTRLEN] = {};
	inet_ntop(AF_INET6, &home, text, sizeof(text));
	return text;
}

// Returns the last address in the X-Forwarded-For headers, which is the one that a reverse proxy has added. The others
// come from the client, which can write anything.
std::string ForwardedAddress(MHD_Connection* inConnection)
{
	std::string_view addresses;
	MHD_get_connection_values(
	    inConnection, MHD_HEADER_KIND,
	    [](void* outAddresses, MHD_ValueKind, const char* inName, const char* inValue) {
		    if (strcasecmp(inName, "X-Forwarded-For") == 0 && inValue != nullptr)
		    {
			    *static_cast<std::string_view*>(outAddresses) = inValue;
		    }
		    return MHD_YES;
	    },
	    &addresses);
	return std::string(addresses.substr(addresses.find_last_of(", ") + 1));
}

std::string ClientAddressOf(MHD_Connection* inConnection)
{
	const MHD_ConnectionInfo* info = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
	if (info == nullptr || info->client_addr == nullptr)
	{
		return {};
	}
	const std::string own = SubnetText(*info->client_addr);
	if (!own.empty())
	{
		return own;
	}
	const std::string forwarded = ForwardedAddress(inConnection);
	sockaddr_in four{};
	sockaddr_in6 six{};
	four.sin_family = AF_INET;
	six.sin6_family = AF_INET6;
	return inet_pton(AF_INET, forwarded.c_str(), &four.sin_addr) == 1
	           ? SubnetText(reinterpret_cast<const sockaddr&>(four))
	       : inet_pton(AF_INET6, forwarded.c_str(), &six.sin6_addr) == 1
	           ? SubnetText(reinterpret_cast<const sockaddr&>(six))
	           : "";
}

MHD_Result Send(MHD_Connection* inConnection, const HttpResponse& inResponse)
{
	using Shared = std::shared_ptr<const std::string>;
	MHD_Response* response = nullptr;
	if (inResponse.Body != nullptr && !inResponse.Body->empty())
	{
		auto* body = new Shared(inResponse.Body);
		response = MHD_create_response_from_buffer_with_free_callback_cls(
		    (*body)->size(), const_cast<char*>((*body)->data()),
		    [](void* inBody) { delete static_cast<Shared*>(inBody); }, body);
		MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, inResponse.ContentType);
	}
	else
	{
		response = MHD_create_response_from_buffer(0, nullptr, MHD_RESPMEM_PERSISTENT);
	}
	const MHD_Result result = MHD_queue_response(inConnection, static_cast<unsigned>(inResponse.Status), response);
	MHD_destroy_response(response);
	return result;
}

} // namespace

// State of one request, from its first byte to the end of its response.
struct HttpServer::Exchange
{
	MHD_Connection* Connection = nullptr;
	std::string Body;
	HttpResponse Answer;
	bool IsAnswered = false;
};

struct HttpCallbacks
{
	static MHD_Result Handle(void* inServer, MHD_Connection* inConnection, const char* inPath, const char* inMethod,
	                         const char*, const char* inData, std::size_t* inOutSize, void** inOutExchange)
	{
		auto& server = *static_cast<HttpServer*>(inServer);
		auto* exchange = static_cast<HttpServer::Exchange*>(*inOutExchange);
		if (exchange == nullptr)
		{
			*inOutExchange = new HttpServer::Exchange{.Connection = inConnection, .Body = {}, .Answer = {}};
			const int refusal = RefusalOf(inConnection);
			return refusal == 0 ? MHD_YES : Send(inConnection, {.Status = refusal, .Body = nullptr});
		}
		if (*inOutSize > 0)
		{
			if (exchange->Body.size() + *inOutSize > HttpServer::MAX_BODY_SIZE)
			{
				return MHD_NO; // longer than announced: the connection is closed
			}
			exchange->Body.append(inData, *inOutSize);
			*inOutSize = 0;
			return MHD_YES;
		}
		if (!exchange->IsAnswered)
		{
			const auto header = [inConnection](const char* inName) { return HeaderOf(inConnection, inName); };
			exchange->Answer =
			    server.m_Handler({inMethod, inPath, exchange->Body, header, ClientAddressOf(inConnection)});
			exchange->IsAnswered = true;
			if (server.m_MustWait())
			{
				MHD_suspend_connection(inConnection);
				server.m_Waiting.push_back(exchange);
				return MHD_YES;
			}
		}
		return Send(inConnection, exchange->Answer);
	}

	static void HandleEnd(void*, MHD_Connection*, void** inOutExchange, MHD_RequestTerminationCode)
	{
		delete static_cast<HttpServer::Exchange*>(*inOutExchange);
		*inOutExchange = nullptr;
	}

	static void HandleConnection(void* inServer, MHD_Connection* inConnection, void** inOutLine,
	                             MHD_ConnectionNotificationCode inCode)
	{
		HttpConnections& lines = *static_cast<HttpServer*>(inServer)->m_Connections;
		if (inCode == MHD_CONNECTION_NOTIFY_STARTED)
		{
			*inOutLine = lines.Open(inConnection);
			return;
		}
		lines.Close(static_cast<HttpConnections::HttpConnection*>(*inOutLine));
		*inOutLine = nullptr;
	}

	// Called when a request begins. Returns its context for the library, which Handle creates later.
	static void* HandleQuestion(void* inServer, const char*, MHD_Connection* inConnection)
	{
		void* line = MHD_get_connection_info(inConnection, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context;
		static_cast<HttpServer*>(inServer)->m_Connections->HandleQuestion(
		    static_cast<HttpConnections::HttpConnection*>(line));
		return nullptr;
	}
};

HttpServer::HttpServer(const Settings& inSettings, Handler inHandler, MustWait inMustWait)
    : m_Handler(std::move(inHandler)), m_MustWait(std::move(inMustWait))
{
	const bool isSecure = !inSettings.Certificate.empty();
	unsigned flags = MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_TURBO | MHD_USE_ERROR_LOG;
	std::vector<MHD_OptionItem> options;
	const auto add = [&](MHD_OPTION inOption, std::intptr_t inNumber, const void* inPointer = nullptr) {
		options.push_back({inOption, inNumber, const_cast<void*>(inPointer)});
	};
	const unsigned connections = AllowedConnections(inSettings.MaxConnections);
	if (isSecure && connections < inSettings.MaxConnections)
	{
		engine::Log::Warning("The limit of open files is too low: the service accepts " + std::to_string(connections) +
		                     " connections at a time instead of " + std::to_string(inSettings.MaxConnections) +
		                     " (ulimit -Hn, or LimitNOFILE of systemd)");
	}
	m_Connections = std::make_unique<HttpConnections>(connections, connections / SUBNET_SHARE);
	add(MHD_OPTION_CONNECTION_LIMIT, connections);
	add(MHD_OPTION_CONNECTION_TIMEOUT, IDLE_SECONDS);
	add(MHD_OPTION_CONNECTION_MEMORY_LIMIT, CONNECTION_MEMORY);
	add(MHD_OPTION_LISTEN_BACKLOG_SIZE, SOMAXCONN);
	// Refuses ambiguous requests, which allow request smuggling.
	add(MHD_OPTION_STRICT_FOR_CLIENT, 1);

	sockaddr_in local{};
	local.sin_family = AF_INET;
	local.sin_port = htons(static_cast<std::uint16_t>(inSettings.Port));
	local.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	if (isSecure)
	{
		flags |= MHD_USE_TLS | (HasIPv6() ? MHD_USE_DUAL_STACK : 0);
		add(MHD_OPTION_HTTPS_MEM_CERT, 0, inSettings.Certificate.c_str());
		add(MHD_OPTION_HTTPS_MEM_KEY, 0, inSettings.Key.c_str());
		add(MHD_OPTION_HTTPS_PRIORITIES, 0, TLS_VERSIONS);
	}
	else
	{
		add(MHD_OPTION_SOCK_ADDR, 0, &local);
	}
	add(MHD_OPTION_END, 0);
	m_Daemon = MHD_start_daemon(
	    flags, static_cast<std::uint16_t>(inSettings.Port), nullptr, nullptr, &HttpCallbacks::Handle, this,
	    MHD_OPTION_EXTERNAL_LOGGER, &KeepFirst, &m_Complaint, MHD_OPTION_NOTIFY_COMPLETED, &HttpCallbacks::HandleEnd,
	    nullptr, MHD_OPTION_NOTIFY_CONNECTION, &HttpCallbacks::HandleConnection, this, MHD_OPTION_URI_LOG_CALLBACK,
	    &HttpCallbacks::HandleQuestion, this, MHD_OPTION_ARRAY, options.data(), MHD_OPTION_END);
	if (m_Daemon == nullptr)
	{
		throw std::runtime_error(m_Complaint);
	}
	m_Connections->Watch(m_Daemon, isSecure);
}

HttpServer::~HttpServer()
{
	Release();
	m_Connections->WakeAll();
	MHD_stop_daemon(m_Daemon);
}

int HttpServer::Port() const
{
	return MHD_get_daemon_info(m_Daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
}

void HttpServer::Turn(int inMilliseconds)
{
	// Released responses raise no event, so there must be no wait.
	m_Connections->Wait(std::exchange(m_HasReleased, false) ? 0 : inMilliseconds);
	MHD_run_wait(m_Daemon, 0);
	m_Connections->Rest();
}

void HttpServer::Release(const HttpResponse* inInstead)
{
	for (Exchange* exchange : m_Waiting)
	{
		if (inInstead != nullptr)
		{
			exchange->Answer = *inInstead;
		}
		MHD_resume_connection(exchange->Connection);
		m_HasReleased = true;
	}
	m_Waiting.clear();
}

} // namespace service
