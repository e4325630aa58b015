#pragma once

#include <span>
#include <string_view>

namespace engine
{

enum class ShaderBlend
{
	None,
	Alpha,
	Additive,
	Multiply
};

// What a shader's name stands for, apart from the program that the device runs for it.
struct ShaderTraits
{
	std::string_view Name;
	std::string_view RenderType; // its own value of the tag of that name
	int Queue;
	ShaderBlend Blend;
	bool IsLit;
	bool IsTwoSided;
};

class ShaderTable
{
public:
	static std::span<const ShaderTraits> All();
	// An unknown name reads as "Lit", which the log tells once.
	static const ShaderTraits& Find(std::string_view inName);
};

} // namespace engine
