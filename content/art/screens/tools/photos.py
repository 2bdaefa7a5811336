#!/usr/bin/python3
"""The photographs of the lift (the way between two places): photos.py
The first hotel's are cut out of its title layers; those that don't show in a cut are left out. The others show their house in the
scenery beside their map, and that scenery. Needs the Debian package librsvg2-bin."""
import pathlib, re, subprocess

SCREENS = pathlib.Path(__file__).resolve().parent.parent
ART = SCREENS.parent
LAYERS = ['title_1_sky_sea', 'title_2_town', 'title_3_hotel', 'title_4_garden']
WIDTH, HEIGHT = 488, 328  # of the hole in photo_frame, as it shows
CUTS = {'Loading_map11_image_1': (1060, 190, 1090), 'Loading_map11_image_2': (330, 440, 500)}  # x, y, width

# hotel: its plot on the world map, the scenery behind the house and its upper edge, the ground's colour; scenery alone, its upper edge
HOUSES = {12: (2, 'right', 170, '#D8CFC8', 'left', 345), 13: (3, 'right', 250, '#8FC99A', 'left', 850), 21: (4, 'right', 230, '#A9CC7D', 'right', 420),
          22: (5, 'right', 190, '#F4F8FD', 'left', 690), 23: (6, 'right', 380, '#5B9C8C', 'left', 870)}


def inside(path, name):
    text = path.read_text().replace(path.stem + '-', f'{name}-{path.stem}-')
    return re.search(r'<svg[^>]*>(.*)</svg>', text, re.S).group(1).strip('\n')


def scenery(name, hotel, side, top, front=''):
    drawn = inside(ART / f'hotel{hotel}/map/beside_{side}.svg', name)
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 {top} 420 282" width="{WIDTH}" height="{HEIGHT}" '
            f'preserveAspectRatio="xMidYMid slice">\n{drawn}\n{front}</svg>\n')


def picture(name, cut, layers):
    x, y, width = cut
    parts = [inside(SCREENS / 'title' / f'{layer}.svg', name) for layer in layers]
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

for hotel, (plot, behind, top, ground, side, edge) in HOUSES.items():
    first, second = f'Loading_map{hotel}_image_1', f'Loading_map{hotel}_image_2'
    house = inside(SCREENS / 'map' / f'plot_{plot}_finished.svg', first)
    front = (f'<ellipse cx="210" cy="{top + 330}" rx="330" ry="100" fill="{ground}"/>\n'
             f'<g transform="translate(74 {top + 24}) scale(0.85)">\n{house}\n</g>\n')
    (SCREENS / 'photos' / f'{first}.svg').write_text(scenery(first, hotel, behind, top, front))
    (SCREENS / 'photos' / f'{second}.svg').write_text(scenery(second, hotel, side, edge))
