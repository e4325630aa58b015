#pragma once

#include <string>

// Revision of this build.
class SvnRevisionLoader
{
public:
	// Returns the text that the build has stored, or "Not Available".
	static const std::string& LoadRevisionFromResource();
};

struct SharedAssembylInfo
{
	static constexpr const char* Version = "104.4.0";
};

// Development builds have additional tools in the menus.
struct BuildKind
{
#ifdef NDEBUG
	static inline bool IsDevelopment = false;
#else
	static inline bool IsDevelopment = true;
#endif
};
