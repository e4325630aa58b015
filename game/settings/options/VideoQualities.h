#pragma once

#include "engine/core/EnumNames.h"

namespace Settings
{

// Quality presets. With `Custom`, the player sets the single options.
enum class BasicVideoQuality
{
	Low = 0,
	Medium = 1,
	High = 2,
	Ultra = 3,
	Custom = 4
};

enum class VideoQuality
{
	Low = 0,
	Medium = 1,
	High = 2,
	Ultra = 3
};

// The values are the maximum level of the shaders in use.
enum class ShaderQuality
{
	Low = 300,
	Medium = 500,
	High = 700,
	Ultra = 1000
};

enum class TextureQuality
{
	Half = 0,
	Full = 1,
	Quarter = 2,
	Eighther = 4
};

enum class ShadowQuality
{
	Off = 0,
	Low = 1,
	Medium = 2,
	High = 3
};

enum class BloomQuality
{
	Off = 0,
	Low = 1,
	High = 2
};

enum class AntialiasingQuality
{
	Off = 0,
	FXAA2 = 1,
	FXAA3 = 2,
	SMAA = 3
};

} // namespace Settings

template <>
struct engine::EnumRange<Settings::ShaderQuality>
{
	static constexpr int MIN = 300;
	static constexpr int MAX = 1000;
};
