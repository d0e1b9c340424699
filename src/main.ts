import './app/missing'
import 'virtual:kit.css'
import './styles/base.css'
import './styles/look.css'
import { start } from './app/start'

start()
