#pragma once

#include <string>
#include <string_view>

namespace engine
{

enum class Platform
{
	Linux,
	Windows,
	MacOs,
	Android,
	Ios,
	WindowsPhone,
	Tizen,
	SamsungTv,
	PlayStation4,
	XboxOne
};

// Properties of the machine that the program runs on. The window fills in the screen and the graphics.
struct DeviceFacts
{
	engine::Platform Platform = engine::Platform::Linux;
	std::string Model;
	std::string Language; // of the system: "English" or "Russian"
	std::string Country;  // two letters, from the system's locale, or empty
	int ProcessorCores = 0;
	int MemoryMegabytes = 0;

	int ScreenWidth = 1920; // pixels
	int ScreenHeight = 1080;
	float DotsPerInch = 96.0f;
	bool HasTouchPressure = false;

	// Empty and 0 if nothing is rendered.
	std::string GraphicsVendor;
	std::string GraphicsName;
	std::string GraphicsVersion;
	int GraphicsMegabytes = 0;
	bool UsesSoftwareRenderer = false; // on the CPU: no GPU or no driver
};

// How this machine is connected to the network.
enum class NetworkAccess
{
	None,
	MobileData, // may be metered
	Local
};

class Device
{
public:
	static NetworkAccess FindNetworkAccess();

	// Can be read anywhere; written only by the window and by tests.
	static DeviceFacts& Facts();

	// Whether it begins with http:// or https://.
	static bool IsWebAddress(std::string_view inAddress);
	// Opens a web address, or a page of the data folder, in the browser. Returns false for any other kind of address,
	// and if xdg-open is missing.
	static bool OpenPage(const std::string& inAddress);

	static bool IsMobile();
	static bool IsConsole();
};

} // namespace engine
