#!/usr/bin/python3
"""Cuts the photographs of the lift (screens between two places) out of a map's title layers: photos.py
Layers that don't show in a cut are left out. Needs the Debian package librsvg2-bin."""
import pathlib, re, subprocess

SCREENS = pathlib.Path(__file__).resolve().parent.parent
LAYERS = ['title_1_sky_sea', 'title_2_town', 'title_3_hotel', 'title_4_garden']
WIDTH, HEIGHT = 488, 328  # of the hole in photo_frame, as it shows
CUTS = {'Loading_map11_image_1': (1060, 190, 1090), 'Loading_map11_image_2': (330, 440, 500)}  # x, y, width


def picture(name, cut, layers):
    x, y, width = cut
    parts = []
    for layer in layers:
        text = (SCREENS / 'title' / f'{layer}.svg').read_text().replace(layer + '-', f'{name}-{layer}-')
        parts.append(re.search(r'<svg[^>]*>(.*)</svg>', text, re.S).group(1).strip('\n'))
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {width} {width * HEIGHT // WIDTH}" '
            f'width="{WIDTH}" height="{HEIGHT}" preserveAspectRatio="xMidYMid slice">\n' + '\n'.join(parts) + '\n</svg>\n')


def look(svg): return subprocess.run(['rsvg-convert'], input=svg.encode(), capture_output=True, check=True).stdout


for name, cut in CUTS.items():
    layers = list(LAYERS)
    whole = look(picture(name, cut, layers))
    for layer in LAYERS:
        others = [l for l in layers if l != layer]
        if others and look(picture(name, cut, others)) == whole: layers = others
    (SCREENS / 'photos').mkdir(exist_ok=True)
    (SCREENS / 'photos' / f'{name}.svg').write_text(picture(name, cut, layers))
    print(name, *layers)
