#include "engine/window/GlObject.h"

#include <string_view>

namespace engine
{

namespace
{

int g_Contexts = 0;
bool g_IsContextAlive = false;

} // namespace

int CurrentContext()
{
	return g_IsContextAlive ? g_Contexts : 0;
}

void SetCurrentContext(bool inIsAlive)
{
	g_Contexts += inIsAlive ? 1 : 0;
	g_IsContextAlive = inIsAlive;
}

bool UsesSoftwareRenderer()
{
	static const bool isSoftware =
	    std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER))).find("llvmpipe") !=
	    std::string_view::npos;
	return isSoftware;
}

bool NeedsCopies()
{
	static const bool canCopy = epoxy_gl_version() >= 32 || epoxy_has_gl_extension("GL_EXT_copy_image");
	return canCopy && UsesSoftwareRenderer();
}

void CopyTexture(const GlTexture& inFrom, const GlTexture& inTo, int inWidth, int inHeight)
{
	glCopyImageSubData(inFrom.Name(), GL_TEXTURE_2D, 0, 0, 0, 0, inTo.Name(), GL_TEXTURE_2D, 0, 0, 0, 0, inWidth,
	                   inHeight, 1);
}

} // namespace engine
