"""The instruments. In all pieces, each has the same volume and the same place in the room."""

from instruments import Player

CLARINET = Player(71, volume=67, pan=52, room=50)
FLUTE = Player(73, volume=80, pan=78, room=55)
MUTED_TRUMPET = Player(59, volume=88, pan=74, room=50)
ACCORDION = Player(21, volume=100, pan=50, room=40)
STRINGS = Player(48, volume=53, pan=64, room=60, velocity=60, register="c4")

VIBRAPHONE = Player(11, volume=127, pan=76, room=45, faint_from=79)
MARIMBA = Player(12, volume=79, pan=82, room=40, register="a4")
XYLOPHONE = Player(13, volume=127, pan=80, room=40, velocity=104)
CELESTA = Player(8, volume=90, pan=86, room=60, velocity=64, register="c6")
MUSIC_BOX = Player(10, volume=127, pan=70, room=60, velocity=70, register="c5")
GLOCKENSPIEL = Player(9, volume=118, pan=88, room=60, velocity=56, register="c6")

BELLS = Player(14, volume=90, pan=64, room=60)
KALIMBA = Player(108, volume=100, pan=64, room=20)
STEEL_DRUMS = Player(114, volume=90, pan=64, room=30)
WHISTLE = Player(78, volume=70, pan=64, room=50)

GUITAR = Player(24, volume=80, pan=42, room=35, velocity=62, register="c4")
HARP = Player(46, volume=96, pan=40, room=55, velocity=62, register="a4")
ELECTRIC_PIANO = Player(4, volume=59, pan=44, room=40, velocity=56, register="d4")
PIZZICATO = Player(45, volume=70, pan=36, room=50, velocity=66, register="d4")
BASS = Player(32, volume=89, pan=64, room=15, velocity=80)
TUBA = Player(58, volume=106, pan=60, room=25, velocity=70)
BRUSHES = Player(40, volume=105, pan=58, room=30, velocity=84, is_drummer=True)
STICKS = Player(40, volume=72, pan=58, room=30, velocity=78, is_drummer=True)
PERCUSSION = Player(0, volume=77, pan=58, room=30, velocity=80, is_drummer=True)
