#pragma once

namespace engine
{

// Reports to systemd, by the protocol of sd_notify(3). Does nothing in processes that systemd hasn't started.
class SystemdNotifier
{
public:
	// For units with Type=notify: the service has started, so that `systemctl start` can return.
	static void ReportReady();
	// Call it in each iteration of the main loop. If it is not called for the unit's WatchdogSec, systemd sends
	// SIGABRT, whose stack trace shows where the process hangs, and restarts the service.
	static void PingWatchdog();
};

} // namespace engine
