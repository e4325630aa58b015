#pragma once

class Options;
class WebBackend;

// The backend that `--service` names, from now on this process's own. None without that option.
WebBackend* UseService(const Options& inOptions);
