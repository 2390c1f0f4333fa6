"""Vector drawing for flat pictures: 100 units wide by default, y down, lines with round ends and corners."""
import contextlib
import math

import cairo

from kit import asset, rgb

WHITE = "#FFFFFF"


class Ink:

    def __init__(self, size=128, height=None, units=100):
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, size, height or size)
        self.pen = cairo.Context(self.surface)
        self.pen.scale(size / units, size / units)
        self.pen.set_line_cap(cairo.LINE_CAP_ROUND)
        self.pen.set_line_join(cairo.LINE_JOIN_ROUND)
        self.colour(WHITE)

    def colour(self, code, alpha=1.0):
        self.pen.set_source_rgba(*rgb(code), alpha)
        return self

    def fade(self, start, end, *stops):
        """Sets a linear gradient for what is drawn next. Its stops are (offset, colour, alpha)."""
        pattern = cairo.LinearGradient(*start, *end)
        for where, code, alpha in stops:
            pattern.add_color_stop_rgba(where, *rgb(code), alpha)
        self.pen.set_source(pattern)
        return self

    def halo(self, x, y, radius, *stops):
        pattern = cairo.RadialGradient(x, y, 0, x, y, radius)
        for where, code, alpha in stops:
            pattern.add_color_stop_rgba(where, *rgb(code), alpha)
        self.pen.set_source(pattern)
        return self

    @contextlib.contextmanager
    def cut(self):
        """Makes the shapes drawn inside the `with` block erase what is below them."""
        self.pen.save()
        self.pen.set_operator(cairo.OPERATOR_DEST_OUT)
        self.pen.set_source_rgba(0, 0, 0, 1)
        yield self
        self.pen.restore()

    @contextlib.contextmanager
    def moved(self, x=0, y=0, turn=0, scale=1):
        self.pen.save()
        self.pen.translate(x, y)
        self.pen.rotate(math.radians(turn))
        self.pen.scale(*(scale if isinstance(scale, tuple) else (scale, scale)))
        yield self
        self.pen.restore()

    def _path(self, points, close):
        """Points are (x, y), or (x1, y1, x2, y2, x, y) for a curve."""
        for i, point in enumerate(points):
            if i == 0:
                self.pen.move_to(*point)
            elif len(point) == 6:
                self.pen.curve_to(*point)
            else:
                self.pen.line_to(*point)
        if close:
            self.pen.close_path()

    def line(self, *points, w=7, close=False):
        self._path(points, close)
        self.pen.set_line_width(w)
        self.pen.stroke()
        return self

    def fill(self, *points, w=0):
        """Fills a shape. `w` rounds its corners outwards."""
        self._path(points, True)
        self.pen.set_line_width(w)
        self.pen.fill_preserve()
        if w:
            self.pen.stroke()
        self.pen.new_path()
        return self

    def shape(self, solid, *points, w=7):
        return self.fill(*points, w=w) if solid else self.line(*points, w=w, close=True)

    def disc(self, x, y, r):
        self.pen.arc(x, y, r, 0, 2 * math.pi)
        self.pen.fill()
        return self

    def arc(self, x, y, r, start=0, end=360, w=7):
        self.pen.new_sub_path()
        self.pen.arc(x, y, r, math.radians(start), math.radians(end))
        self.pen.set_line_width(w)
        self.pen.stroke()
        return self

    def round(self, x, y, width, height, r, w=0):
        """Draws a rectangle with round corners, filled or, with `w`, as an outline."""
        pen = self.pen
        pen.new_sub_path()
        for cx, cy, a in ((x + width - r, y + r, -90), (x + width - r, y + height - r, 0), (x + r, y + height - r, 90),
                          (x + r, y + r, 180)):
            pen.arc(cx, cy, r, math.radians(a), math.radians(a + 90))
        pen.close_path()
        if w:
            pen.set_line_width(w)
            pen.stroke()
        else:
            pen.fill()
        return self

    def text(self, words, x, y, size, font="Roboto Condensed", bold=True, spacing=0.0, outline=0):
        """Draws text centred on a point."""
        self.pen.select_font_face(font, cairo.FONT_SLANT_NORMAL,
                                  cairo.FONT_WEIGHT_BOLD if bold else cairo.FONT_WEIGHT_NORMAL)
        self.pen.set_font_size(size)
        advances = [self.pen.text_extents(c).x_advance + spacing for c in words]
        left = x - (sum(advances) - spacing) / 2
        for letter, advance in zip(words, advances):
            self.pen.move_to(left, y + size * 0.355)
            self.pen.text_path(letter)
            left += advance
        if outline:
            self.pen.set_line_width(outline)
            self.pen.stroke_preserve()
        self.pen.fill()
        return self

    def save(self, path):
        self.surface.write_to_png(asset(path))
