/*
 * Loads the panoramas of a scene's reflection probes into the layers of one mipmapped array
 * texture and binds it. The texture is kept in the DeviceData of the BakedLight, so that Bind
 * uploads on the first call and after a change of the GL context, and otherwise only binds.
 */
#include "engine/window/EnvironmentMaps.h"

#include "engine/core/Log.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Texture.h"
#include "engine/window/GlObject.h"
#include "engine/window/GlProgram.h"
#include "engine/window/Pixels.h"
#include "engine/window/PngFile.h"

namespace engine
{

namespace
{

constexpr int WIDTH = 512;
constexpr int HEIGHT = 256;
constexpr int STEPS = 8; // mip levels, down to two pixels high

struct DevicePanoramas
{
	GlTexture Texture;
	int Context = CurrentContext();
};

// If the file cannot be read or has the wrong size, the layer stays unfilled and the other probes
// keep their places.
void UploadRoom(const ReflectionProbe& inProbe, GLint inPlace)
{
	int width = 0;
	int height = 0;
	std::vector<std::uint8_t> pixels;
	const std::string& file = inProbe.Panorama->File();
	if (!PngFile::Read(file, width, height, pixels))
	{
		return;
	}
	if (width != WIDTH || height != HEIGHT)
	{
		Log::Error("The panorama {} has {} x {} pixels instead of {} x {}", file, width, height, WIDTH, HEIGHT);
		return;
	}
	for (GLint step = 0; step < STEPS; ++step)
	{
		glTexSubImage3D(GL_TEXTURE_2D_ARRAY, step, 0, 0, inPlace, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
		                pixels.data());
		// Prepares the next mip level in place, sizes included: 512 x 256 is followed by 256 x
		// 128.
		Pixels::Downsample(pixels, width, height);
	}
}

} // namespace

bool EnvironmentMaps::Bind(const BakedLight& inLight)
{
	const std::vector<ReflectionProbe>& rooms = inLight.ReflectionProbes();
	if (rooms.empty())
	{
		return false;
	}
	auto* device = inLight.DeviceData.Get<DevicePanoramas>();
	// Texture names belong to a context, so that one from another context is of no use here.
	const bool isNew = device == nullptr || device->Context != CurrentContext();
	if (isNew)
	{
		device = &inLight.DeviceData.Make<DevicePanoramas>();
	}
	glActiveTexture(GL_TEXTURE0 + PANORAMAS_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D_ARRAY, device->Texture.Name());
	if (isNew)
	{
		// Allocates all levels and layers at once, which glTexSubImage3D needs before it can fill
		// them.
		glTexStorage3D(GL_TEXTURE_2D_ARRAY, STEPS, GL_RGBA8, WIDTH, HEIGHT, static_cast<GLsizei>(rooms.size()));
		glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
		glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
		glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
		for (std::size_t i = 0; i < rooms.size(); ++i)
		{
			UploadRoom(rooms[i], static_cast<GLint>(i));
		}
	}
	return true;
}

} // namespace engine
