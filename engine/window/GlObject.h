#pragma once

#include <epoxy/gl.h>

#include <utility>

namespace engine
{

// Returns the ID of the current OpenGL context, or 0 if there is none. Textures and meshes may outlive a context, but
// not their GPU data.
int CurrentContext();
void SetCurrentContext(bool inIsAlive);
// Whether the CPU renders, for lack of a graphics card.
bool UsesSoftwareRenderer();

struct GlBufferKind
{
	static void Make(GLuint* outName) { glGenBuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteBuffers(1, &inName); }
};
struct GlTextureKind
{
	static void Make(GLuint* outName) { glGenTextures(1, outName); }
	static void Free(GLuint inName) { glDeleteTextures(1, &inName); }
};
struct GlVertexArrayKind
{
	static void Make(GLuint* outName) { glGenVertexArrays(1, outName); }
	static void Free(GLuint inName) { glDeleteVertexArrays(1, &inName); }
};
struct GlFramebufferKind
{
	static void Make(GLuint* outName) { glGenFramebuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteFramebuffers(1, &inName); }
};
struct GlRenderbufferKind
{
	static void Make(GLuint* outName) { glGenRenderbuffers(1, outName); }
	static void Free(GLuint inName) { glDeleteRenderbuffers(1, &inName); }
};

struct GlQueryKind
{
	static void Make(GLuint* outName) { glGenQueries(1, outName); }
	static void Free(GLuint inName) { glDeleteQueries(1, &inName); }
};

// Owns an OpenGL object, which is created on first use.
template <class Kind>
class GlObject
{
public:
	GlObject() = default;
	GlObject(GlObject&& inOther) noexcept : m_Name(std::exchange(inOther.m_Name, 0)), m_Context(inOther.m_Context) {}
	GlObject& operator=(GlObject&& inOther) noexcept
	{
		std::swap(m_Name, inOther.m_Name);
		std::swap(m_Context, inOther.m_Context);
		return *this;
	}
	~GlObject()
	{
		if (m_Name != 0 && m_Context == CurrentContext())
		{
			Kind::Free(m_Name);
		}
	}

	GLuint Name() const
	{
		if (m_Name == 0)
		{
			Kind::Make(&m_Name);
			m_Context = CurrentContext();
		}
		return m_Name;
	}

private:
	mutable GLuint m_Name = 0;
	mutable int m_Context = 0;
};

using GlBuffer = GlObject<GlBufferKind>;
using GlTexture = GlObject<GlTextureKind>;
using GlVertexArray = GlObject<GlVertexArrayKind>;
using GlQuery = GlObject<GlQueryKind>;
// Whether shaders should sample copies of render targets. Otherwise the software renderer stalls at every texture
// change, even long after a texture was rendered into.
bool NeedsCopies();
void CopyTexture(const GlTexture& inFrom, const GlTexture& inTo, int inWidth, int inHeight);

using GlFramebuffer = GlObject<GlFramebufferKind>;
using GlRenderbuffer = GlObject<GlRenderbufferKind>;

} // namespace engine
