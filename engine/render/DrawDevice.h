#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

class Camera;
class Font;
class Mesh;
struct CanvasGeometry;

// Rendering cost of the last frame.
struct DrawStatistics
{
	int DrawCalls = 0;
	int Triangles = 0;
	double Milliseconds = 0.0;    // duration of DrawFrame()
	double GpuMilliseconds = 0.0; // of an earlier frame; 0 if the driver can't measure it
};

// Renders what the components describe. A server has none, nor do tests that open no window.
class DrawDevice
{
public:
	virtual ~DrawDevice() = default;

	static DrawDevice* Current();
	// Takes no ownership; nullptr removes the device.
	static void SetCurrent(DrawDevice* inDevice);

	// Renders all cameras by depth, then the canvases on the screen, and presents the frame.
	virtual void DrawFrame() = 0;
	// Presents the last frame again, for one more refresh of the display.
	virtual void PresentAgain() = 0;
	// Renders one camera immediately, into its target texture.
	virtual void DrawCamera(Camera& inCamera) = 0;
	// Adds a canvas to the next frame. It must not change until that is finished.
	virtual void DrawCanvas(const CanvasGeometry& inGeometry) = 0;
	// Returns a font by its name and height in pixels, or nullptr if there is no such font. The device caches it.
	virtual std::shared_ptr<Font> OpenFont(const std::string& inName, int inPixels) = 0;
	// Loads a model into the mesh. If the file is damaged, the mesh stays empty and an error with the file's name is
	// logged.
	virtual void ReadModel(const std::string& inFile, Mesh& outMesh) = 0;

	// Pixels of the last finished frame in the size of Screen: RGBA, bottom row first.
	virtual std::vector<std::uint8_t> ReadFramebuffer() = 0;
	// Saves the last frame as a PNG file. Returns false and logs an error if that fails.
	virtual bool SaveScreenshot(const std::string& inFile) = 0;
	virtual const DrawStatistics& Statistics() const = 0;
};

} // namespace engine
