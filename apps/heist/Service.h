#pragma once

class Options;
class WebBackend;

// Makes the backend of `--service` the current one. Returns nullptr without that option.
WebBackend* UseService(const Options& inOptions);
// For match servers, which need the backend: blocks until it responds, and uses the title that clients of this build
// have. Ends the program if the backend rejects its keys.
void WaitForBackend(const Options& inOptions);
