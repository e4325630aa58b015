#include "engine/core/Device.h"

#include "engine/core/Resources.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <string_view>
#include <strings.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace engine
{

namespace
{

#if defined(__ANDROID__)
constexpr Platform BUILT_FOR = Platform::Android;
#else
constexpr Platform BUILT_FOR = Platform::Linux;
#endif

// Such as "de_AT.UTF-8"; empty if unknown.
std::string_view SystemLocale()
{
	for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
	{
		const char* value = std::getenv(name);
		if (value != nullptr && *value != '\0')
		{
			return value;
		}
	}
	return {};
}

std::string CountryOf(std::string_view inLocale)
{
	const std::size_t place = inLocale.find('_');
	const std::string_view country = inLocale.substr(0, inLocale.find_first_of(".@"));
	return place != std::string_view::npos && country.size() == place + 3 ? std::string(country.substr(place + 1))
	                                                                      : std::string();
}

DeviceFacts QuerySystem()
{
	DeviceFacts facts;
	facts.Platform = BUILT_FOR;
	facts.Language = SystemLocale().starts_with("ru") ? "Russian" : "English";
	facts.Country = CountryOf(SystemLocale());
	facts.ProcessorCores = static_cast<int>(std::thread::hardware_concurrency());
	facts.MemoryMegabytes =
	    static_cast<int>(static_cast<long long>(::sysconf(_SC_PHYS_PAGES)) * ::sysconf(_SC_PAGE_SIZE) / (1024 * 1024));
	return facts;
}

} // namespace

DeviceFacts& Device::Facts()
{
	static DeviceFacts facts = QuerySystem();
	return facts;
}

NetworkAccess Device::FindNetworkAccess()
{
	constexpr std::array MOBILE_NAMES{"wwan", "rmnet", "ppp"};
	NetworkAccess access = NetworkAccess::None;
	ifaddrs* first = nullptr;
	if (::getifaddrs(&first) != 0)
	{
		return access;
	}
	for (const ifaddrs* entry = first; entry != nullptr; entry = entry->ifa_next)
	{
		const bool isOn = (entry->ifa_flags & IFF_RUNNING) != 0 && (entry->ifa_flags & IFF_LOOPBACK) == 0;
		const int family = entry->ifa_addr != nullptr ? entry->ifa_addr->sa_family : AF_UNSPEC;
		if (isOn && (family == AF_INET || family == AF_INET6))
		{
			const std::string_view name = entry->ifa_name;
			const bool isMobile = std::any_of(MOBILE_NAMES.begin(), MOBILE_NAMES.end(),
			                                  [name](const char* inStart) { return name.starts_with(inStart); });
			access = std::max(access, isMobile ? NetworkAccess::MobileData : NetworkAccess::Local);
		}
	}
	::freeifaddrs(first);
	return access;
}

bool Device::IsWebAddress(std::string_view inAddress)
{
	const auto begins = [inAddress](std::string_view inScheme) {
		return inAddress.size() > inScheme.size() &&
		       ::strncasecmp(inAddress.data(), inScheme.data(), inScheme.size()) == 0;
	};
	return begins("http://") || begins("https://");
}

bool Device::OpenPage(const std::string& inAddress)
{
	const bool isPage = inAddress.find(':') == std::string::npos;
	if (!isPage && !IsWebAddress(inAddress))
	{
		return false;
	}
	std::string program = "xdg-open";
	std::string address = isPage ? Resources::DataFolder() + "/" + inAddress : inAddress;
	char* const arguments[] = {program.data(), address.data(), nullptr};
	pid_t process = 0;
	return ::posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) == 0;
}

bool Device::IsMobile()
{
	const Platform platform = Facts().Platform;
	return platform == Platform::Android || platform == Platform::Ios || platform == Platform::WindowsPhone ||
	       platform == Platform::Tizen;
}

bool Device::IsConsole()
{
	const Platform platform = Facts().Platform;
	return platform == Platform::PlayStation4 || platform == Platform::XboxOne;
}

} // namespace engine
