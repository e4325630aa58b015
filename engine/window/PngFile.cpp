#include "engine/window/PngFile.h"

#include "engine/core/Log.h"

#include <png.h>

namespace engine
{

namespace
{

bool Finish(png_image& ioImage, const std::string& inFile, int inIsFine)
{
	if (inIsFine == 0)
	{
		Log::Error("The image " + inFile + " can't be read: " + static_cast<const char*>(ioImage.message));
	}
	png_image_free(&ioImage);
	return inIsFine != 0;
}

} // namespace

bool PngFile::Read(const std::string& inFile, int& outWidth, int& outHeight, std::vector<std::uint8_t>& outPixels)
{
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	if (png_image_begin_read_from_file(&image, inFile.c_str()) == 0)
	{
		return Finish(image, inFile, 0);
	}
	image.format = PNG_FORMAT_RGBA;
	outWidth = static_cast<int>(image.width);
	outHeight = static_cast<int>(image.height);
	outPixels.resize(PNG_IMAGE_SIZE(image));
	// With a negative stride, libpng begins with the bottom row.
	const auto stride = -static_cast<png_int_32>(PNG_IMAGE_ROW_STRIDE(image));
	return Finish(image, inFile, png_image_finish_read(&image, nullptr, outPixels.data(), stride, nullptr));
}

bool PngFile::Write(const std::string& inFile, int inWidth, int inHeight, const std::vector<std::uint8_t>& inPixels)
{
	png_image image{};
	image.version = PNG_IMAGE_VERSION;
	image.width = static_cast<png_uint_32>(inWidth);
	image.height = static_cast<png_uint_32>(inHeight);
	image.format = PNG_FORMAT_RGBA;
	const auto stride = -static_cast<png_int_32>(PNG_IMAGE_ROW_STRIDE(image));
	return Finish(image, inFile, png_image_write_to_file(&image, inFile.c_str(), 0, inPixels.data(), stride, nullptr));
}

} // namespace engine
