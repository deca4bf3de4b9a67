/*
 * Draws into a texture instead of the screen and copies pixels back to memory. The constructor
 * attaches a colour texture to a framebuffer, begin and end send drawing there and back, and read
 * fetches the result through readPixels. The framebuffer that was bound before is asked from GL
 * and bound again afterwards, so a target can be made or read in the middle of other drawing.
 */
#include "host/drawing/RenderTarget.h"

#include <GLES3/gl3.h>

#include <cstring>

namespace host {

Image readPixels(Size size)
{
    Image image{.width = size.width, .height = size.height, .channels = 4};
    const std::size_t rowLength = std::size_t(size.width) * 4;
    std::vector<std::uint8_t> bottomUp(rowLength * std::size_t(size.height));
    glReadPixels(0, 0, size.width, size.height, GL_RGBA, GL_UNSIGNED_BYTE, bottomUp.data());

    image.pixels.resize(bottomUp.size());
    // GL delivers the bottom row first. For 2 x 3 pixels, the rows of 8 bytes at 16, 8 and 0 land
    // at 0, 8 and 16.
    for (std::size_t to = 0, from = bottomUp.size(); from > 0; to += rowLength) {
        from -= rowLength;
        std::memcpy(image.pixels.data() + to, bottomUp.data() + from, rowLength);
    }
    return image;
}

RenderTarget::RenderTarget(Size size) : size(size)
{
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &previousFramebuffer);
    glGenTextures(1, &colour);
    glBindTexture(GL_TEXTURE_2D, colour);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size.width, size.height);
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour, 0);
    const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(previousFramebuffer));

    // A framebuffer of 0 is what isUsable tests, and GL ignores it when the destructor deletes it.
    if (!isComplete) {
        glDeleteFramebuffers(1, &framebuffer);
        framebuffer = 0;
    }
}

RenderTarget::~RenderTarget()
{
    glDeleteFramebuffers(1, &framebuffer);
    glDeleteTextures(1, &colour);
}

void RenderTarget::begin()
{
    // There is one slot for this state, so end must come before the next begin of the same target.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &previousFramebuffer);
    glGetIntegerv(GL_VIEWPORT, previousViewport);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, size.width, size.height);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

void RenderTarget::end()
{
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(previousFramebuffer));
    glViewport(previousViewport[0], previousViewport[1], previousViewport[2], previousViewport[3]);
}

Image RenderTarget::read() const
{
    GLint current = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &current);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    Image image = readPixels(size);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(current));
    return image;
}

}
