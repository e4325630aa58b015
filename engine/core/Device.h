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

// What the program knows of the machine that it runs on. The window fills in the screen and the graphics.
struct DeviceFacts
{
	engine::Platform Platform = engine::Platform::Linux;
	std::string Model;
	std::string Language; // of the system, by its English name: "English" or "Russian"
	std::string Country;  // that the system is set to, in two letters; empty when it doesn't say
	int ProcessorCores = 0;
	int MemoryMegabytes = 0;

	int ScreenWidth = 1920; // pixels
	int ScreenHeight = 1080;
	float DotsPerInch = 96.0f;
	bool HasTouchPressure = false;

	// Empty and 0 while nothing is drawn.
	std::string GraphicsVendor;
	std::string GraphicsName;
	std::string GraphicsVersion;
	int GraphicsMegabytes = 0;
	bool UsesSoftwareRenderer = false; // by the processor: there is no graphics chip, or no driver for it
};

// How this machine is on the network.
enum class NetworkAccess
{
	None,
	MobileData, // somebody may have to pay for each megabyte
	Local
};

class Device
{
public:
	static NetworkAccess FindNetworkAccess();

	// To be read anywhere; written by the window and by tests.
	static DeviceFacts& Facts();

	// Whether it begins with http or https.
	static bool IsWebAddress(std::string_view inAddress);
	// A web address or a page of the data folder, in the player's browser. False for any other kind of address, and
	// when this machine has no browser.
	static bool OpenPage(const std::string& inAddress);

	static bool IsMobile();
	static bool IsConsole();
};

} // namespace engine
