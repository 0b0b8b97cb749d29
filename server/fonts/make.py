"""Draws chinese.ttf anew. README.md tells from what, and why so."""
from pathlib import Path
from unicodedata import category

from fontTools.fontBuilder import FontBuilder
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.transformPen import TransformPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont

UNITS = 500
FONTS = Path('/usr/share/fonts')
chinese = TTFont(FONTS / 'opentype/noto/NotoSansCJK-Regular.ttc', fontNumber=2)
# What it lacks, such as low digits, comes from the first that has it.
others = [TTFont(FONTS / f'truetype/noto/NotoSans{name}-Regular.ttf') for name in ('', 'Math', 'Symbols', 'Symbols2')]


def is_wanted(code, font):
    """All but Korean, rare signs, and what has no shape of its own."""
    is_korean = any(first <= code <= last for first, last in [(0x1100, 0x11FF), (0x3130, 0x318F), (0xA960, 0xA97F), (0xAC00, 0xD7FF), (0xFFA0, 0xFFDC)])
    return not is_korean and (font is chinese or code < 0x10000) and category(chr(code)) not in ('Cc', 'Cf', 'Co')


glyphs, widths, codes = {'.notdef': TTGlyphPen(None).glyph()}, {'.notdef': UNITS}, {}
for place, font in enumerate([chinese, *others]):
    drawn, scale = font.getGlyphSet(), UNITS / font['head'].unitsPerEm
    for code, source in font.getBestCmap().items():
        name = f'{source}.{place}'
        if code in codes or not is_wanted(code, font):
            continue
        if name not in glyphs:
            outline, pen = DecomposingRecordingPen(drawn), TTGlyphPen(None)
            drawn[source].draw(outline)
            curves = Cu2QuPen(pen, UNITS / 250, reverse_direction=True) if font is chinese else pen
            outline.replay(TransformPen(curves, (scale, 0, 0, scale, 0, 0)))
            glyphs[name], widths[name] = pen.glyph(), round(drawn[source].width * scale)
        # A sign without a shape counts as missing, so that it is noticed.
        if glyphs[name].numberOfContours or category(chr(code)) == 'Zs':
            codes[code] = name

made = FontBuilder(UNITS, isTTF=True)
made.setupGlyphOrder(list(glyphs))
made.setupCharacterMap(codes)
made.setupGlyf(glyphs)
made.setupHorizontalMetrics({name: (width, getattr(glyphs[name], 'xMin', 0)) for name, width in widths.items()})
made.setupHorizontalHeader(ascent=round(0.88 * UNITS), descent=round(-0.12 * UNITS))
made.setupNameTable({'familyName': 'Prescription', 'styleName': 'Regular', 'copyright': chinese['name'].getDebugName(0), 'licenseDescription': chinese['name'].getDebugName(13)})
made.setupOS2()
made.setupPost(keepGlyphNames=False)
made.save(Path(__file__).with_name('chinese.ttf'))
print(len(codes), 'characters')
