#include "engine/core/SystemdNotifier.h"

#include "engine/core/Time.h"

#include <cstddef>
#include <cstdlib>
#include <string>
#include <string_view>
#include <sys/socket.h>
#include <sys/un.h>

namespace engine
{

namespace
{

std::string_view Variable(const char* inName)
{
	const char* value = std::getenv(inName);
	return value != nullptr ? value : "";
}

void Notify(std::string_view inState, int inFlags = 0)
{
	const std::string_view path = Variable("NOTIFY_SOCKET");
	sockaddr_un address{};
	if (path.empty() || path.size() >= sizeof(address.sun_path))
	{
		return;
	}
	static const int file = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
	address.sun_family = AF_UNIX;
	path.copy(address.sun_path, path.size());
	if (path.front() == '@') // abstract socket
	{
		address.sun_path[0] = '\0';
	}
	const std::size_t size = offsetof(sockaddr_un, sun_path) + path.size();
	sendto(file, inState.data(), inState.size(), MSG_NOSIGNAL | inFlags, reinterpret_cast<const sockaddr*>(&address),
	       static_cast<socklen_t>(size));
}

} // namespace

void SystemdNotifier::ReportReady()
{
	Notify("READY=1");
}

void SystemdNotifier::PingWatchdog()
{
	// A fraction of the limit, because a ping is lost if systemd is busy.
	static const double interval = std::atof(std::string(Variable("WATCHDOG_USEC")).c_str()) * 1e-6 / 4.0;
	static double next = 0.0;
	if (const double now = Time::Real(); interval > 0.0 && now >= next)
	{
		next = now + interval;
		Notify("WATCHDOG=1", MSG_DONTWAIT); // the service must not hang together with systemd
	}
}

} // namespace engine
