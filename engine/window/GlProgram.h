#pragma once

#include <epoxy/gl.h>

#include <initializer_list>
#include <string>
#include <string_view>

namespace engine
{

// Where the programs find their textures and blocks; the same everywhere, so that switching programs binds nothing.
enum TextureUnit
{
	MAIN_TEXTURE_UNIT,
	CUTOFF_TEXTURE_UNIT,
	SHADOW_TEXTURE_UNIT,
	SECOND_TEXTURE_UNIT,
	PANORAMAS_TEXTURE_UNIT,
	LIGHTMAP_TEXTURE_UNIT // the last, since there may be several
};
enum UniformBlock
{
	VIEW_BLOCK,
	BONES_BLOCK
};

// A program of the graphics card: a vertex and a fragment text with the same words defined in front of both.
class GlProgram
{
public:
	GlProgram(std::string_view inVertex, std::string_view inFragment, const std::string& inDefines = {});
	GlProgram(const GlProgram&) = delete;
	GlProgram& operator=(const GlProgram&) = delete;
	~GlProgram();

	void Use() const { glUseProgram(m_Name); }
	// -1 for one that the program does not use, which writing ignores.
	GLint Uniform(const char* inName) const { return glGetUniformLocation(m_Name, inName); }

private:
	GLuint m_Name;
};

} // namespace engine
