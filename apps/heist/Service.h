#pragma once

class Options;
class WebBackend;

// The backend that `--service` names, from now on this process's own. None without that option.
WebBackend* UseService(const Options& inOptions);
// For a match server, which is of no use without it: waits for the service, and takes the title that clients of this
// build have. Ends the program when the service refuses its keys.
void WaitForBackend(const Options& inOptions);
