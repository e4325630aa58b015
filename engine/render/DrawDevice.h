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

// What the last frame cost.
struct DrawStatistics
{
	int DrawCalls = 0;
	int Triangles = 0;
	double Milliseconds = 0.0; // until the program could go on
};

// Draws what the components describe. There is none on a server, and none in tests that do not open a window.
class DrawDevice
{
public:
	virtual ~DrawDevice() = default;

	static DrawDevice* Current();
	// The device stays the caller's; none takes it away.
	static void SetCurrent(DrawDevice* inDevice);

	// All cameras in their order, then the drawings on the screen; then shows the picture.
	virtual void DrawFrame() = 0;
	// One camera, now, into its target texture.
	virtual void DrawCamera(Camera& inCamera) = 0;
	// Adds to the coming picture. The drawing must stay as it is until that is finished.
	virtual void DrawCanvas(const CanvasGeometry& inGeometry) = 0;
	// A typeface of data/Fonts by its name, so many pixels high. The device keeps it.
	virtual std::shared_ptr<Font> OpenFont(const std::string& inName, int inPixels) = 0;
	// Fills the mesh from a model's file. When that is damaged, it stays empty and one logged error names the file.
	virtual void ReadModel(const std::string& inFile, Mesh& outMesh) = 0;

	// The last finished picture, as large as Screen tells: red, green, blue, alpha, the lowest row first.
	virtual std::vector<std::uint8_t> ReadFramebuffer() = 0;
	// Writes it as a PNG file. False, and a logged error, when that failed.
	virtual bool SaveScreenshot(const std::string& inFile) = 0;
	virtual const DrawStatistics& Statistics() const = 0;
};

} // namespace engine
